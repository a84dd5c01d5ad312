/*
 * Tests the hooks around inserts, updates and removals on a small collection built from two
 * telling layers and a class on top. Each layer pushes its name to the shared list `steps`, so the
 * order of calls can be compared as plain text. The fields `refused` and `isFailing` make the
 * class throw before or after the write, which shows what is rolled back and what stays. The last
 * test reads the names of the timed steps from the log.
 */
import { Logger } from "korvessa-logs/index";
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { settings } from "korvessa-platform/settings";
import { testStore } from "korvessa-platform/store/testing";
import { stored } from "korvessa-collections/collections/helpers/stored";
import hooks, {
  type Hooked,
  type WriteContext,
  type AfterInsert,
  type AfterUpdate,
  type BeforeInsert,
} from "korvessa-collections/collections/mixins/hooks";
import { mix } from "korvessa-collections/helpers/mix";
import { schema } from "korvessa-platform/schema/schema";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";

beforeEach(() => void testStore());

const noteSchema = schema({ text: { type: String, max: 5 } });
const steps: string[] = [];
// The list is emptied in place, because the layers hold on to this one array.
beforeEach(() => void steps.splice(0));

/** Says where a write is, and hands a text from the hook before to the one after. */
const telling =
  (name: string) =>
  <Base extends Hooked>(base: Base) =>
    class extends base {
      override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
        steps.push(`${name} before`);
        context[name] = document["text"];
        return super.beforeInsert(document, options, context);
      }

      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        steps.push(`${name} after ${String(context[name])}`);
        super.afterInsert(id, document, options, context);
      }
    };

class Notes extends mix(
  stored({ name: "notes-of-hooks-test", schema: noteSchema }),
  hooks,
  telling("inner"),
  telling("outer"),
) {
  refused = "";
  isFailing = false;

  override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
    // This insert runs through all its own hooks before the outer one reaches the layers below,
    // hence the steps for "other" come first.
    if (document["text"] === "twice") this.insert({ text: "other" });
    const prepared = super.beforeInsert(document, options, context);
    // Thrown only now, when the insert of "other" is done, so that there is something to take
    // back.
    if (document["text"] === this.refused) throw new Error("refused");
    return prepared;
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    if (this.isFailing) throw new Error("failed afterwards");
  }

  override beforeUpdate(
    selector: Selector,
    modifier: Modifier,
    options: WriteOptions,
    context: WriteContext,
  ) {
    steps.push(`update ${JSON.stringify(selector)}`);
    return super.beforeUpdate(selector, modifier, options, context);
  }

  override afterUpdate(...[_selector, _modifier, _options, result]: AfterUpdate): void {
    steps.push(`updated ${result}`);
  }

  /**
   * Other selectors get undefined, which lets the removal go on: only `false` itself keeps the
   * documents.
   */
  override beforeRemove(selector: Selector): boolean | void {
    if (selector["text"] === "kept") return false;
  }
}

/**
 * One instance serves all tests, so a test that sets `refused` or `isFailing` has to set it back.
 */
const notes = new Notes();
const texts = () => notes.find({}).map(({ text }) => text);

test("a write passes the layers from the outermost inwards, each write with a context of its own", () => {
  notes.insert({ text: "twice" });
  expect(steps).toEqual([
    ...["outer before", "inner before", "outer after other", "inner after other"],
    ...["outer before", "inner before", "outer after twice", "inner after twice"],
  ]);
  steps.length = 0;
  notes.insert({ text: "quiet" }, { noHooks: true });
  expect(steps).toEqual([]);
  // The update hooks run even when nothing matches, and get the bare id as a selector. An upsert
  // that inserts passes through them too: no step of the insert hooks appears.
  expect(notes.update("nobody", { $set: { text: "a" } })).toBe(0);
  expect(notes.upsert({ text: "new" }, { $set: { text: "new" } }).insertedId).toBeDefined();
  expect(steps).toEqual(['update {"_id":"nobody"}', "updated 0", 'update {"text":"new"}', "updated 1"]);
});

test.each([
  ["a hook", "twice", "refused"],
  ["the schema", "much too long", "This text is too long"],
])("what %s refuses leaves nothing behind, nor does what was written on the way", (_by, text, reason) => {
  // This concerns the first case, where "other" has to vanish along with "twice". The text "much
  // too long" gets past the hook and fails at the schema's limit of 5 characters.
  notes.refused = "twice";
  expect(() => notes.insert({ text })).toThrow(reason);
  notes.refused = "";
  expect(texts()).toEqual([]);
});

test("a hook that fails after a write leaves it, and the caller learns of it", () => {
  notes.isFailing = true;
  expect(() => notes.insert({ text: "a" })).toThrow("failed afterwards");
  const errors: unknown[] = [];
  // With a callback the error goes there instead of being thrown, so this line needs no `expect`
  // around it.
  notes.insert({ text: "b" }, {}, (error) => void errors.push(error));
  notes.isFailing = false;
  expect(errors).toEqual([new Error("failed afterwards")]);
  expect(texts()).toEqual(["a", "b"]);
});

test("a hook can keep documents from being removed", () => {
  notes.insert({ text: "kept" });
  expect(notes.remove({ text: "kept" })).toBe(0);
  // The hook judges the selector, not the documents: `{}` names no text, so the same note is now
  // removed.
  expect(notes.remove({})).toBe(1);
});

test("the operator can have it logged which hook takes long", () => {
  const info = vi.spyOn(Logger, "info").mockReturnValue(undefined);
  // With the threshold at -1 the test counts on every step being logged, however short it is.
  Object.assign(settings, { hooksTimerDebugger: { isEnabled: true, threshold: -1 } });
  // The settings are shared, so they are put back even if an expectation fails.
  onTestFinished(() => void Object.assign(settings, { hooksTimerDebugger: undefined }));
  const id = notes.insert({ text: "a" });
  notes.update(id, { $set: { text: "b" } });
  notes.remove(id);
  // Cuts each message down to what follows its last " on ", the name of the step.
  const laps = info.mock.calls.map(([message]) => String(message).replace(/^.* on /, ""));
  expect(laps).toEqual([
    ...["beforeInsert", "insert", "afterInsert"],
    ...["beforeUpdate", "update", "afterUpdate"],
    ...["beforeRemove", "remove", "afterRemove"],
  ]);
});
