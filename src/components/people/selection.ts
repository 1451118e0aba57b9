import { computed, shallowRef, useId } from 'vue'
import type { Job, Member } from '@/api/types/organizations'
import type { DepartmentValue, MemberValue } from '@/core/fields/types'
import { foldText } from '@/core/words'
import type { TextKey } from '@/locales'

/** What can be chosen, and what the host of the drawer gets for it. */
export interface Choices {
  MEMBER: MemberValue
  DEPARTMENT: DepartmentValue
  JOB: Job
}
export type ChoiceType = keyof Choices
export type Choice = Choices[ChoiceType]

export const prompts: Record<ChoiceType, TextKey> = {
  MEMBER: 'e.addressBook.selectMember',
  DEPARTMENT: 'e.addressBook.selectDepartment',
  JOB: 'e.addressBook.selectJob',
}

export type SelectMode = 'single' | 'multiple'

export type Selection = ReturnType<typeof createSelection>

/**
 * The choice that a drawer makes, by id. The lists in it show the same one and each changes only the rows that it shows:
 * what was chosen elsewhere stays.
 */
export function createSelection(selectMode: () => SelectMode) {
  const list = shallowRef<readonly Choice[]>([])
  const name = useId()
  const ids = computed(() => new Set(list.value.map(({ id }) => id)))

  return {
    get list() {
      return list.value
    },
    set list(choices) {
      list.value = choices
    },
    /** Of a single choice: what makes its rows one group. */
    get group() {
      return selectMode() === 'single' ? name : undefined
    },
    has: (id: string) => ids.value.has(id),
    /** Of a single choice, the chosen one stays: another takes its place. */
    toggle(choice: Choice | Member) {
      if (selectMode() === 'single') list.value = [shorten(choice)]
      else if (ids.value.has(choice.id)) list.value = list.value.filter(({ id }) => id !== choice.id)
      else list.value = [...list.value, shorten(choice)]
    },
  }
}

/** What a record keeps of it. The lists know more, such as a person's phone number. */
function shorten(choice: Choice | Member): Choice {
  if (!('nickname' in choice)) return { id: choice.id, name: choice.name }
  const { id, nickname, avatars } = choice
  return { id, nickname, avatars: avatars ? { ...avatars } : null }
}

export const labelOf = (choice: Choice | Member): string =>
  ('nickname' in choice ? choice.nickname : choice.name) ?? ''

/** For a search by name: the words may stand anywhere in it. */
export const isCalled = (choice: Choice | Member, words: string): boolean =>
  foldText(labelOf(choice)).includes(foldText(words))
