/*
 * Checks when a call outside any computation may reuse the answer kept for a subscription, and
 * when it has to count again.
 */
import { expect, onTestFinished, test } from "vitest";
import { SharedAnswer } from "korvessa-api/utils/access/shared-answer";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { autorun } from "korvessa-platform/reactivity/computation";
import { embeddedStore, testFolder } from "korvessa-platform/store/testing";

test("a call uses what is kept for subscriptions, and never what no longer holds", () => {
  const folder = testFolder();
  const other = embeddedStore({ folder });
  const store = embeddedStore({ folder });
  const notes = new DocumentCollection("notes");
  let worked = 0;
  const count = new SharedAnswer((owner: string) => {
    worked++;
    return notes.find({ owner }).count();
  });
  const call = (): number => store.atomic(() => count.of("a"));

  notes.insert({ owner: "a" });
  // Only asking inside a computation keeps an answer; without this, each call would count for
  // itself and `worked` would reach 2 below.
  const subscription = autorun(() => void count.of("a"));
  onTestFinished(() => subscription.stop());
  expect([call(), call(), worked]).toEqual([1, 1, 1]);

  // Nothing has had its turn since: what was kept is worked out anew, once.
  notes.insert({ owner: "a" });
  expect([call(), call(), worked]).toEqual([2, 2, 2]);

  // This insert bypasses `notes`, going through the second store on the same folder.
  other.open("notes").insert({ _id: "theirs", owner: "a" });
  expect(call()).toBe(3);

  // Inside the transaction its own insert already counts: three before, four now.
  store.atomic(() => {
    notes.insert({ owner: "a" });
    expect(count.of("a")).toBe(4);
  });
});
