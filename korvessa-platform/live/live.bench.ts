/*
 * Measures how much live queries slow down writes that concern none of them. Two tables get the
 * same documents, but only one is observed. Each round times the same updates on both, so that the
 * ratio leaves out what a write costs anyway.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { median } from "korvessa-platform/testing/measuring";
import { openStore } from "korvessa-platform/store/store";
import type { StoredTable } from "korvessa-platform/store/stored-table";

const PEOPLE = 10_000;
const ROUNDS = 60;
const WRITES = 100;

const noteOf = (number: number) => ({
  _id: `n${number}`,
  communityId: "c1",
  personId: `p${number}`,
  text: "What this person wants to remember. ".repeat(10),
  count: 0,
});

function timeWrites(table: StoredTable): number {
  const start = performance.now();
  for (let write = 0; write < WRITES; write++) table.update({ _id: "n0" }, { $inc: { count: 1 } });
  return performance.now() - start;
}

function measure(): number {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-"));
  const store = openStore({ folder });
  const quiet = store.open("quiet", { value: [["personId"]] });
  const watched = store.open("watched", { value: [["personId"]] });
  store.atomic(() => {
    for (const table of [quiet, watched])
      for (let number = 0; number < PEOPLE; number++) table.insert(noteOf(number));
  });
  // Starts at 1 because `timeWrites` updates `n0`, which belongs to `p0`: no query holds or
  // matches it, so no observer is told. The last query, for `p10000`, finds nothing, as the
  // inserts end at `p9999`.
  for (let number = 1; number <= PEOPLE; number++) {
    const selector = { communityId: "c1", personId: `p${number}` };
    watched.observe({ selector, sort: { text: 1 }, limit: 20 }, {});
  }
  const ratios: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const without = timeWrites(quiet);
    ratios.push(timeWrites(watched) / without);
  }
  rmSync(folder, { recursive: true });
  return median(ratios);
}

/**
 * A result of 1.1 means that 100 writes taking 10 ms unobserved take 11 ms beside the queries.
 */
export const benches = [
  {
    name: "a write with 10,000 live queries of other people in the same event ÷ with none",
    goal: 1.1,
    atMost: true,
    measure,
  },
];
