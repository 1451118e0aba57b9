export * from './businessRules.ts'
