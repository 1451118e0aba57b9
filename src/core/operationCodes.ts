/** What an organization's administrators can allow its members. */
export const operationCodes = {
  createApplication: ['010100', '010101'],
  createGroup: ['010200', '010201'],
  renameGroup: ['010200', '010202'],
  deleteGroup: ['010200', '010203'],
  openContacts: ['020100', '020101', '020200', '020201', '020300', '020301', '020400', '020401'],
  inviteMember: ['020100', '020102'],
  addDepartment: ['020200', '020202'],
}
