import { writeFileSync } from "node:fs";

/** Leaves the number of passed and failed tests in the file that `TEST_COUNTS` names. */
export default class CountReporter {
  onTestRunEnd(modules, unhandledErrors) {
    let passed = 0;
    let failed = unhandledErrors.length;
    for (const module of modules) {
      const states = [...module.children.allTests()].map((test) => test.result().state);
      passed += states.filter((state) => state === "passed").length;
      const failures = states.filter((state) => state === "failed").length;
      // A file that cannot be loaded, or whose hooks fail, has no failed test of its own.
      failed += failures === 0 && module.state() === "failed" ? 1 : failures;
    }
    writeFileSync(process.env.TEST_COUNTS, JSON.stringify({ passed, failed }));
  }
}
