import { builtinEnvironments } from "vitest/runtime";

/**
 * The emulated page of a client test. It lasts as long as the file's process: what a test has begun, such as a last
 * drawing or an answer that is on its way, may end after it and still finds its page.
 */
export default {
  ...builtinEnvironments.jsdom,
  name: "lasting-page",
  async setup(global: object, options: Record<string, unknown>) {
    // From Node.js 25 on the runtime brings its own, without contents, which would hide those of the page.
    for (const name of ["localStorage", "sessionStorage"]) Reflect.deleteProperty(global, name);
    await builtinEnvironments.jsdom.setup(global, options);
    return { teardown() {} };
  },
};
