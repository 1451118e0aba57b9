import { computed, ref } from 'vue'
import { isStandaloneApp } from '@/utils/hostApp'

/** Whether the app runs by itself. A page sets `uaFlag` when it knows of a host in another way. */
export function UseSmallProgram() {
  const uaFlag = ref(false)
  return { uaFlag, isSmallProgram: computed(() => isStandaloneApp() && !uaFlag.value) }
}
