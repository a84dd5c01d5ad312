/** Builds both halves into the given folder. A process of its own, since libraries are built as `NODE_ENV` says. */
import { HALVES, buildHalf } from "./halves.mjs";

await Promise.all(HALVES.map((half) => buildHalf(half, process.argv[2])));
