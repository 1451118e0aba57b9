/**
 * Texts that not all four tables have. A key that some of them know keeps its name; the table's own text counts there.
 * Each language stands beside this one with the same keys.
 */
const texts = {
  'e.auth.fields.email': 'Email',
  'e.auth.fields.phone': 'Phone Number',
}

export default texts
export type OwnText = keyof typeof texts
export type OwnTexts = Record<OwnText, string>
