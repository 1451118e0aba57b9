export * from './granularity.ts'
export * from './parse.ts'
