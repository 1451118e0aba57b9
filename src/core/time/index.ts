export * from './clock.ts'
export * from './granularity.ts'
export * from './parse.ts'
