export { validationRules } from './rules.ts'
export { validate, validateAll, validateValue, type ValidationFailure } from './validator.ts'
export { validationPredicates } from './predicates.ts'
