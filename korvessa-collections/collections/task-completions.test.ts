/*
 * Checks that completing a task twice in one community gives the first completion again, while
 * another community gets its own.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { expect, test } from "vitest";

test("a task is done once in each community, whoever does it", () => {
  testStore();
  const completions = getCollection("taskCompletions");
  const done = (communityId: string) =>
    completions.findOrCreate({ taskId: "invite", communityId, personId: randomId() });
  const [one, other] = [randomId(), randomId()];
  const id = done(one);
  // Each call brings a new random person, so the person plays no part in the match.
  expect(done(one)).toBe(id);
  expect(done(other)).not.toBe(id);
  expect(completions.find({}).count()).toBe(2);
});
