/*
 * Defines the two processes of the demo as data: one for leave requests and one for purchases.
 * seedProcesses stores them and then plays invented histories against them. Those histories name
 * people and count on the order of the steps, so both files have to change together.
 */
import type { Process } from '../processes/definition.ts'

/**
 * The seeded approvals carry a signature and the refusal carries a text, in line with the required
 * types set here. Either grace or budi acts alone in the histories, which fits 'OR'.
 */
export const leaveProcess: Process = {
  id: 'leave-request',
  worksheetId: 'requests',
  name: 'Leave request',
  triggerType: 'WORK_SHEET_CREATE',
  steps: [
    {
      id: 'leave-office',
      name: 'Office',
      type: 'APPROVAL',
      members: ['grace', 'budi'],
      approvalType: 'OR',
      fields: { 'requests-kind': 'EDITABLE', 'requests-deputy': 'EDITABLE' },
      settings: {
        signRequiredTypes: ['PASS'],
        remarkRequiredTypes: ['OVERRULE'],
        operationTypes: ['TRANSFER', 'ADD_APPROVER'],
      },
    },
    { id: 'leave-copy', name: 'Stand-in', type: 'NOTIFY', memberFields: ['requests-deputy'] },
  ],
}

/**
 * A full history runs priya, budi, grace and then chikeung. Seeding stops with an error if one of
 * them has no open task when their turn comes.
 */
export const purchaseProcess: Process = {
  id: 'purchase-order',
  worksheetId: 'purchases',
  name: 'Purchase order',
  triggerType: 'WORK_SHEET_CREATE_UPDATE',
  steps: [
    {
      id: 'purchase-check',
      name: 'Check the offer',
      type: 'APPROVAL',
      members: ['priya'],
      fields: { 'purchases-supplier': 'EDITABLE', 'purchases-amount': 'REQUIRED' },
      settings: { operationTypes: ['TRANSFER'], btnPassName: 'Buy it', btnOverruleName: 'Not now' },
    },
    {
      id: 'purchase-budget',
      name: 'Budget',
      type: 'APPROVAL',
      members: ['grace', 'budi'],
      approvalType: 'AND_PASS',
      settings: { remarkRequiredTypes: ['OVERRULE'], operationTypes: ['ADD_APPROVER'] },
    },
    {
      id: 'purchase-order',
      name: 'Place the order 下单',
      type: 'WORKSHEET_FILL_IN',
      members: ['xiaoming', 'chikeung'],
      fields: { 'purchases-orderNumber': 'REQUIRED', 'purchases-arrival': 'EDITABLE' },
      settings: { transferFlag: true },
    },
    { id: 'purchase-copy', name: 'Bookkeeping', type: 'NOTIFY', members: ['grace', 'priya'] },
  ],
}
