/** Runs every function, also when one of them fails: its error is reported and the others go on. */
export function runAll(functions: Iterable<() => void>, what: string): void {
  for (const run of functions) {
    try {
      run();
    } catch (error) {
      console.error(`${what} failed:`, error);
    }
  }
}
