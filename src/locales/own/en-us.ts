/**
 * Texts that not all four tables have. A key that some of them know keeps its name; the table's own text counts there.
 * Each language stands beside this one with the same keys.
 */
const texts = {
  'e.auth.fields.email': 'Email',
  'e.auth.fields.phone': 'Phone Number',
  'uniApp.worksheetForm.uploadFailed': 'Upload failed',
  'uniApp.worksheetForm.uploadFailedTip': 'A file could not be uploaded. Try again or remove it',
  'uniApp.worksheetForm.rowsGone': 'Somebody else has deleted what you changed in “{field}”. Save the rest?',
  'uniApp.worksheetForm.rowUnfinished': 'Open the row that you were filling in, and save it',
  'uniApp.scanner.title': 'Scan',
  'uniApp.scanner.aim': 'Point the camera at the code',
  'uniApp.scanner.noCamera':
    'The camera can’t be used. Allow it in the settings, or choose a picture of the code',
  'uniApp.scanner.noCode': 'There is no code in this picture that can be read',
  'uniApp.recordChanged': 'Somebody has changed this meanwhile. Look at it again before you decide',
  'uniApp.chartWithheld': 'Or your role doesn’t show all that it is drawn from',
  'uniApp.icon': 'Icon',
  'uniApp.color': 'Color',
  'uniApp.richText.bold': 'Bold',
  'uniApp.richText.italic': 'Italic',
  'uniApp.richText.underline': 'Underline',
  'uniApp.richText.heading': 'Heading',
  'uniApp.richText.bulletList': 'Bulleted list',
  'uniApp.richText.orderedList': 'Numbered list',
  'uniApp.richText.quote': 'Quotation',
  'uniApp.richText.undo': 'Undo',
  'uniApp.richText.redo': 'Redo',
  'uniApp.signature.writeName': 'Sign with my name',
}

export default texts
export type OwnText = keyof typeof texts
export type OwnTexts = Record<OwnText, string>
