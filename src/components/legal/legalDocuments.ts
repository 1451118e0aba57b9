/** The documents that a user accepts when signing in, with the keys of their titles. */
export const titleKeys = {
  'privacy-policy': 'auth.privacyPolicy',
  'service-agreement': 'auth.serviceAgreement',
} as const

export type LegalDocument = keyof typeof titleKeys
