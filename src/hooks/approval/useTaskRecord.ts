/*
 * Loads a worksheet and the record of a task together and turns them into an editable form. Each
 * `open` builds a new form store and hands it the one before, so what was typed survives a reload.
 * The permissions that come with the task are laid over the worksheet's components first, since
 * the form is built from them.
 */
import { shallowRef } from 'vue'
import { ApprovalApi } from '@/api/ApprovalApi'
import type { TaskFieldPermission } from '@/api/types/approvals'
import type { Worksheet } from '@/api/types/worksheets'
import type { Component } from '@/core/fields'
import type { RecordAccess } from '../access/recordAccess'
import { createFormStore, type FormStore } from '../form/formStore'
import { useKeptTyping } from '../form/keptTyping'
import { useLoader } from '../useLoader'

interface TaskPlace {
  appId: string
  worksheetId: string
  approvalId: string
}

/** The record of an approval task, in a form that allows what the task does. */
export function useTaskRecord(access: RecordAccess, { appId, worksheetId, approvalId }: TaskPlace) {
  const form = shallowRef<FormStore>()
  const takeTyping = useKeptTyping(() => form.value)
  const { data, failure, load, outdate } = useLoader(async () => {
    const loaded = await Promise.all([
      access.findWorksheet(worksheetId),
      ApprovalApi.getInstance().findShowRecord(approvalId),
    ])
    // The present form finishes its pending work before it is replaced, so `open` hands on settled
    // values. The first load has no form to wait for.
    await form.value?.settled()
    return loaded
  })

  // When the load fails, the form on the page stays as it is.
  async function open() {
    if (!(await load())) return
    const [{ worksheet: definition }, { data: shown }] = data.value!
    const worksheet = withTaskPermissions(definition, shown.componentPermissions)
    const { id: recordId, fields: values } = shown.taskRecord
    // Typing kept from earlier is taken only while there is no form yet; later the live form is
    // the newer source.
    const former = form.value ?? takeTyping(recordId)
    form.value = createFormStore({ appId, access, state: 'edit', worksheet, recordId, values, former })
  }

  return { form, failure, open, outdate }
}

/** What a task says about a field counts more than what the worksheet says. */
function withTaskPermissions(worksheet: Worksheet, permissions: TaskFieldPermission[] = []): Worksheet {
  // If a component were listed twice, the last permission would count.
  const permissionsById = new Map(permissions.map((permission) => [permission.componentId, permission]))
  const components = worksheet.components.map((component): Component => {
    const permission = permissionsById.get(component.id ?? '')
    if (!permission) return component
    const { readFlag: readable, editFlag: editable, requiredFlag: required } = permission
    // A required subform gets row rights even if it isn't marked editable, as it could not be
    // filled in otherwise.
    const ownRows = component.type === 'SUBFORM' && (editable || required)
    const allowed = { allowCreateRecord: true, allowDeleteRecord: true, allowEditRecord: true }
    // Spread last, the three flags win over those the worksheet sets.
    const extra = ownRows ? { ...component.extra, ...allowed } : component.extra
    return { ...component, readable, editable, required, extra } as Component
  })
  // Components are copied, not changed, so the worksheet that `access` handed out keeps its own
  // permissions.
  return { ...worksheet, components }
}
