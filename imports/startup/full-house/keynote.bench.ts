/*
 * Passes its own path to benchesFor and awaits playKeynote on loading.
 */
import { fileURLToPath } from "node:url";
import { benchesFor, playKeynote } from "imports/startup/full-house/testing/keynote";

export const benches = benchesFor(fileURLToPath(import.meta.url));

await playKeynote();
