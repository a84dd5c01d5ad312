/*
 * Checks what the editor's content is after something has been pasted, and that a pasted picture
 * announces its upload. The editors are built with the plugins of the `text` controls and never
 * drawn, so the tests work on nodes and selection alone.
 */
import { insertFromFiles } from "korvessa-ui/components/shared/editors/meta/plugins/image/helpers";
import { FOREIGN } from "korvessa-ui/components/shared/editors/meta/serializers/foreign";
import html from "korvessa-ui/components/shared/editors/meta/serializers/html/html";
import { CONTROL_SETS } from "korvessa-ui/components/shared/editors/rich-text/controls";
import { showProgress } from "korvessa-ui/notifications/notices";
import { Editor, Transforms } from "korvessa-vendor/slate";
import { ReactEditor } from "korvessa-vendor/slate-react";
import { expect, test, vi } from "vitest";
import { createRichEditor } from "./create-editor";

vi.mock("korvessa-ui/notifications/notices", () => ({ showProgress: vi.fn() }));
// A picture that is on its way for good.
vi.mock("korvessa-utilities/lib/files/upload", () => ({ uploadFile: () => new Promise(() => {}) }));
// Hands the file on as it came, so its name reaches the notice unchanged.
vi.mock("korvessa-ui/components/forms/fields/single-file-picker/fit-picture", () => ({
  fitPicture: async (file: File) => file,
}));

const paragraph = (text: string): string => `<p class="paragraph-node">${text}</p>`;

test("what is pasted over a text, a picture and the beginning of a list takes their place", () => {
  const list =
    '<ul class="unordered-list-node"><li class="list-item-node">b <a href="/x">link</a> c</li></ul>';
  const editor = createRichEditor(CONTROL_SETS.text.flatMap(({ plugin }) => plugin));
  editor.children = html.deserialize(
    `${paragraph("a")}<blockquote class="blockquote-node"><img src="/a.png"/>${list}</blockquote>`,
  );
  // The selection runs backwards, from behind "b " in the first item to the start of the document.
  // Only "link c" is left of the old content, and it joins the last pasted paragraph: "Ylink c".
  Transforms.select(editor, { anchor: { path: [1, 1, 0, 0], offset: 2 }, focus: Editor.start(editor, []) });
  editor.insertFragment(html.deserialize(paragraph("X") + paragraph("Y")));
  expect(editor.children.map((_, index) => Editor.string(editor, [index]))).toEqual(["X", "Ylink c"]);
});

// With "a" alone, "b" lands in the paragraph that has to follow a last table; with "c" behind it,
// at the start of that one, giving "bc".
test.each([["a"], ["a", "c"]])("whoever has pasted a table writes on behind it", (...texts) => {
  const editor = createRichEditor(CONTROL_SETS.text.flatMap(({ plugin }) => plugin));
  editor.children = html.deserialize(texts.map(paragraph).join(""));
  Transforms.select(editor, Editor.end(editor, [0]));
  const table = "<table><tr><td>1</td><td>2</td></tr></table>";
  editor.insertFragment(html.deserialize(table, { further: FOREIGN }));
  editor.insertText("b");
  const after = `b${texts[1] ?? ""}`;
  expect(editor.children.map((_, index) => Editor.string(editor, [index]))).toEqual(["a", "12", after]);
});

test("whoever has pasted a picture sees that it is on its way", () => {
  const editor = createRichEditor(CONTROL_SETS.text.flatMap(({ plugin }) => plugin));
  vi.spyOn(ReactEditor, "toDOMNode").mockReturnValue(document.body);
  insertFromFiles(editor, [new File(["x"], "quay.png", { type: "image/png" })]);
  // The mocked upload never settles, so the notice stays at 0 %.
  expect(showProgress).toHaveBeenCalledWith(expect.any(String), "Uploading quay.png: 0 %");
});
