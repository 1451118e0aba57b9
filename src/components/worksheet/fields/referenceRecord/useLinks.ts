import { computed, onMounted, ref } from 'vue'
import type { WorksheetRecord } from '@/api/types/worksheets'
import type { LinkedRecord } from '@/core/fields'
import { useRecordAccess } from '@/hooks/access/recordAccess'
import { linksOf } from '@/hooks/form/savedRows'
import { takeForField } from '@/hooks/record/madeFor'
import { readRecordCode, resolveScannedReference } from '@/hooks/record/scannedReference'
import { useOpenings } from '@/hooks/useOpenings'
import { onRecordEvent } from '@/hooks/worksheet/recordEvents'
import { t } from '@/locales'
import { scanCode, toast } from '@/platform'
import { createLatest } from '@/utils/latest'
import { useFormSurroundings, type EditorProps } from '../editor'
import { openLinkedRecord, openNewLinkedRecord } from './linkedPages'
import { mayAddLinked, mayOpenLinked } from './linkedRecords'

/** What can be done with the records that a form links to. `update` reports the field's new links. */
export function useLinks(
  props: Readonly<EditorProps<'REFERENCE_RECORD'>>,
  update: (links: LinkedRecord[]) => void,
) {
  const form = useFormSurroundings()
  const access = useRecordAccess()
  const links = computed(() => linksOf(props.modelValue))

  const { openings, isOpen: isPicking, open: openPicker } = useOpenings()
  const scanned = ref('')
  const scans = createLatest()

  const nameOfField = () => `${form.key} ${props.field.id}`
  onMounted(() => form.state === 'create' && add(takeForField(nameOfField())))

  function pick(text = '') {
    scanned.value = text
    openPicker()
  }

  /** Our own codes name one record. Other texts narrow the choice, unless the field takes them for ids. */
  async function scan() {
    const text = await scanCode()
    if (!text) return
    const searched = props.field.scanInputComponentIds?.[0]
    if (readRecordCode(text) === undefined && searched !== 'rowId') return pick(text)
    const { worksheetId } = form
    const resolving = resolveScannedReference(props.field, text, {
      access,
      worksheetId,
      get current() {
        return links.value
      },
    })
    // A field for one record takes the code that was scanned last, any other takes them all.
    const isSingle = props.field.referenceRecordType !== 'MULTIPLE'
    const found = await (isSingle ? scans.ask(resolving) : resolving)
    if (!found) return
    update(found)
    toast(t('common.addSuccess'), { icon: 'success' })
  }

  /** The new record may lead back to this one. The server has the link already, unless this one is new itself. */
  function create(reload: () => void) {
    const created = (record?: WorksheetRecord) => {
      if (form.state === 'create') add(record)
      // The page of a saved record loads it anew. That of a row can't.
      else if (form.main && props.field.referenceRelationType === 'TWO_WAY')
        void form.loadRows(props.field.id)
      reload()
    }
    openNewLinkedRecord(form, props.field, created, form.state === 'create' ? nameOfField() : undefined)
  }

  function add(record?: WorksheetRecord) {
    if (!record) return
    const others = props.field.referenceRecordType === 'MULTIPLE' ? links.value : []
    update([...others, { ...record }])
  }

  function open(link: { id?: string }) {
    openLinkedRecord(props.field, link, form.columnEffectsOf(props.field.id))
  }

  /** The page of a saved record loads it anew. Rows and new records are nowhere but in their form. */
  function follow(recordId: string, latest: LinkedRecord[]) {
    const isOnlyHere = form.state === 'create' || form.main
    if (!isOnlyHere || !links.value.some(({ id }) => id === recordId)) return
    form.renewLinks(props.field.id, (all) => all.flatMap((link) => (link.id === recordId ? latest : link)))
  }
  onRecordEvent('recordRead', ({ recordId, record }) => follow(recordId, [{ ...record }]))
  onRecordEvent('recordDeleted', ({ recordId }) => follow(recordId, []))

  return {
    form,
    links,
    openings,
    isPicking,
    scanned,
    mayOpen: computed(() => mayOpenLinked(props.field, form)),
    mayCreate: computed(() => mayAddLinked(props.field, form)),
    /** A list that isn't complete yet can't be changed. */
    mayChange: computed(() => !props.disabled && form.hasAllRows(props.field.id)),
    pick,
    scan,
    create,
    open,
    remove: ({ rowId }: { rowId: string }) => update(links.value.filter((link) => link.rowId !== rowId)),
  }
}
