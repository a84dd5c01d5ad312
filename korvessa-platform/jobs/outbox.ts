import { isServer } from "korvessa-platform/environment";
import { workingOutbox } from "korvessa-platform/jobs/working-outbox";

/** Hooks and methods run in the browser too; there nothing goes out. */
const idle: typeof workingOutbox = {
  define: () => {},
  add: () => {},
  settled: () => Promise.resolve(),
  during: (work) => work(),
  start: () => {},
  stop: () => Promise.resolve(),
};

/** What follows from a write outside this process. */
export const outbox = isServer ? workingOutbox : idle;
