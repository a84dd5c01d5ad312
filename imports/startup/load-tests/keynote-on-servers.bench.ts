import { fileURLToPath } from "node:url";
import { benchesFor, playKeynote } from "imports/startup/load-tests/testing/keynote";

export const benches = benchesFor(fileURLToPath(import.meta.url), 4);

await playKeynote();
