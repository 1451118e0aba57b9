import type { Reporter, TestModule } from 'vitest/node'

/** Ends a test run with one plain line. */
export default class ClosingLine implements Reporter {
  onTestRunEnd(modules: readonly TestModule[], errors: readonly unknown[]) {
    const tests = modules.flatMap((module) => [...module.children.allTests()])
    const count = (state: string) => tests.filter((test) => test.result().state === state).length
    // A file that could not be read has no tests of its own to fail.
    const broken =
      modules.filter((module) => module.state() === 'failed' && !count('failed')).length + errors.length
    console.log(`\n${count('passed')} passed, ${count('failed') + broken} failed`)
  }
}
