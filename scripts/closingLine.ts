import type { Reporter, TestModule } from 'vitest/node'

/** Ends a test run with one plain line. */
export default class ClosingLine implements Reporter {
  onTestRunEnd(modules: readonly TestModule[], errors: readonly unknown[]) {
    const count = (state: 'passed' | 'failed', files = modules) =>
      files.flatMap((file) => [...file.children.allTests(state)]).length
    // A file that could not be read has no tests of its own to fail.
    const broken = modules.filter((file) => file.state() === 'failed' && !count('failed', [file]))
    console.log(`\n${count('passed')} passed, ${count('failed') + broken.length + errors.length} failed`)
  }
}
