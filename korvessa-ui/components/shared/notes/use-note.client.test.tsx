/*
 * Checks that useNote stops treating a text as being written once the same text is stored, even if
 * the save never calls back.
 */
import { NoteForm } from "korvessa-ui/components/shared/notes/form";
import { useNote } from "korvessa-ui/components/shared/notes/use-note";
import { openPage, settle, typeInto } from "korvessa-ui/testing";
import { afterAll, expect, test } from "vitest";

const { page, draw, close } = openPage();
afterAll(close);

/** Whoever leaves the page meanwhile hears nothing of the answer. */
const save = (): void => undefined;

const Note = ({ stored }: Readonly<{ stored: string }>) => (
  <NoteForm {...useNote({ name: "note", stored, save })} />
);

test.each([
  ["that was saved while its writer left the page", ["first", "second", "third"]],
  ["that was stored as it stands here", ["same", "same", "same"]],
])("a note %s is not being written any more: it follows what is stored", (_what, [first, second, third]) => {
  // With new keys, the second form finds the draft "Ask" equal to what is stored and drops it.
  // With one key, the form itself sees the stored text catch up with its own. Either way "Ask
  // twice" then replaces it without a warning.
  draw(<Note key={first} stored="" />);
  typeInto(page.querySelector("textarea"), "Ask");
  settle(() => page.querySelector("button")?.click());
  draw(<Note key={second} stored="Ask" />);
  draw(<Note key={third} stored="Ask twice" />);
  expect([page.querySelector("textarea")?.value, page.querySelector("blockquote")]).toEqual([
    "Ask twice",
    null,
  ]);
});
