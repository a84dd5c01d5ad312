/** Fails as a server might, and tells afterwards how much it has worked meanwhile. */
import { outliveErrors } from "imports/startup/server/outlive-errors";

const LINES = 5;

outliveErrors();
process.once("message", () => {
  for (let line = 0; line < LINES; line++) setImmediate(() => console.error("One more line"));
  setImmediate(() => {
    throw new Error("Something is broken");
  });
  // Each error that is logged makes another one at once, if it makes any.
  setTimeout(() => process.send?.({ isCalm: errors < 10 * LINES }), 200);
});
let errors = 0;
process.on("uncaughtExceptionMonitor", () => errors++);
process.send?.("ready");
