/*
 * Checks what typing, Enter, pasting, deleting and quoting do to a selection that crosses the
 * edges of cells. Each case reads HTML into an editor, selects, acts and compares the outcome in a
 * short notation: brackets stand around a table, a bar parts cells and a slash parts rows.
 */
import { createRichEditor } from "korvessa-ui/components/shared/editors/meta/editor/create-editor";
import { toggleBlockquote } from "korvessa-ui/components/shared/editors/meta/plugins/blockquote/helpers";
import html from "korvessa-ui/components/shared/editors/meta/serializers/html/html";
import { CONTROL_SETS } from "korvessa-ui/components/shared/editors/rich-text/controls";
import { Editor, Transforms } from "korvessa-vendor/slate";
import { expect, test } from "vitest";

/**
 * Each text gets a paragraph of its own, as the cells that the helpers create have one too.
 */
const cells = (...texts: string[]): string =>
  texts.map((text) => `<td class="table-cell-node"><p class="paragraph-node">${text}</p></td>`).join("");
const table = (...rows: string[]): string =>
  `<table class="table-node">${rows.map((row) => `<tr class="table-row-node">${row}</tr>`).join("")}</table>`;
const TABLE = table(cells("aa", "bb"), cells("cc", "dd"));

function open(value: string): Editor {
  const editor = createRichEditor(CONTROL_SETS.text.flatMap(({ plugin }) => plugin));
  // Setting the children directly is no operation, so Slate has marked no node as changed. With
  // force the normalizer visits all of them nevertheless.
  editor.children = html.deserialize(value);
  Editor.normalize(editor, { force: true });
  return editor;
}

/** The texts of paragraphs and cells, in their order. */
const shown = (editor: Editor): string =>
  html
    .serialize(editor.children.flatMap((node) => ("type" in node ? [node] : [])))
    .replaceAll(/<\/td><td[^>]*>/g, "|")
    .replaceAll(/<\/tr><tr[^>]*>/g, "/")
    .replaceAll(/<(\/?)table[^>]*>/g, (_, end) => (end ? "]" : "["))
    .replaceAll(/<blockquote[^>]*>/g, ">")
    .replaceAll(/<\/p><p[^>]*>/g, ",")
    .replaceAll(/<[^>]+>/g, "");

type Act = (editor: Editor) => void;
const type: Act = (editor) => editor.insertText("X");

/** The selection begins behind the first letter of one text and ends behind the first letter of another. */
test.each<[string, string, [number[], number[]], Act, string]>([
  [
    "typing over cells",
    TABLE,
    [
      [0, 0, 0],
      [0, 0, 1],
    ],
    type,
    "[aX|b/cc|dd]",
  ],
  [
    "Enter over cells",
    TABLE,
    [
      [0, 0, 0],
      [0, 0, 1],
    ],
    (editor) => editor.insertBreak(),
    "[a,|b/cc|dd]",
  ],
  [
    "pasting over cells",
    TABLE,
    [
      [0, 0, 1],
      [0, 1, 0],
    ],
    (editor) => editor.insertFragment([{ text: "X" }]),
    "[aa|bX/c|dd]",
  ],
  [
    "deleting from a text into a table",
    `<p>one</p>${TABLE}`,
    [[0], [1, 0, 1]],
    (editor) => editor.deleteFragment(),
    "o[|b/cc|dd]",
  ],
  [
    "typing from a table into the text behind it",
    `${TABLE}<p>two</p>`,
    [[0, 1, 0], [1]],
    type,
    "[aa|bb/cX|]wo",
  ],
  [
    "quoting cells",
    TABLE,
    [
      [0, 0, 0],
      [0, 1, 0],
    ],
    toggleBlockquote,
    "[>aa|>bb/>cc|dd]",
  ],
  [
    "typing from a cell into a table within the next one",
    table(cells("aa") + `<td class="table-cell-node">${TABLE}</td>`),
    [
      [0, 0, 0],
      [0, 0, 1, 0, 0, 1],
    ],
    type,
    "[aX|[|b/cc|dd]]",
  ],
])("%s leaves each cell in its place", (_, value, [from, to], act, expected) => {
  const editor = open(value);
  // Editor.start finds the first text below a path, and offset 1 puts the point behind its first
  // letter. In the first case the selection runs from a|a to b|b: the second a and the first b go,
  // and X is written at the earlier point, which gives "aX|b".
  const [anchor, focus] = [from, to].map((path) => ({ ...Editor.start(editor, path), offset: 1 }));
  if (anchor && focus) Transforms.select(editor, { anchor, focus });
  act(editor);
  expect(shown(editor)).toBe(expected);
});

// The selection ends in the last child but one, so even a table alone must have something behind
// it once it is normalized. An empty paragraph left there would show as "X,", so the plain "X"
// proves that it went as well.
test.each([
  ["a table alone", TABLE],
  ["a table behind a text", `<p>one</p>${TABLE}`],
  ["a text between tables", `${TABLE}<p>one</p>${TABLE}`],
])("whoever selects all of %s and types has only that", (_, value) => {
  const editor = open(value);
  Transforms.select(editor, {
    anchor: Editor.start(editor, []),
    focus: Editor.end(editor, [editor.children.length - 2]),
  });
  type(editor);
  expect(shown(editor)).toBe("X");
});
