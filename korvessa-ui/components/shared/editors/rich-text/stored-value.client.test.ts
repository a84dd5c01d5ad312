/*
 * Checks that typing at the end of a text leaves the stored form of the rest as it was. Each case
 * opens a value, writes it back untouched, types one character and writes it again; the first
 * result must equal the value itself, even where that is not in the editor's own form.
 */
import { CONTROL_SETS } from "korvessa-ui/components/shared/editors/rich-text/controls";
import { createRichEditor } from "korvessa-ui/components/shared/editors/meta/editor/create-editor";
import { EDITOR_SERIALIZERS } from "korvessa-ui/components/shared/editors/meta/serializers/serializers";
import { StoredValue } from "korvessa-ui/components/shared/editors/rich-text/stored-value";
import { Editor, Transforms } from "korvessa-vendor/slate";
import { expect, test } from "vitest";

/** Opens a text, and answers it as it is then, and with a word behind its end. */
function edit(value: string) {
  const stored = new StoredValue({
    serializer: EDITOR_SERIALIZERS.HTML,
    hasTableControl: false,
    withTokens: false,
  });
  const editor = createRichEditor(CONTROL_SETS.text.flatMap(({ plugin }) => plugin));
  editor.children = stored.read(value);
  // Written before anything is typed, as the insertion below changes these same nodes.
  const opened = stored.write(editor.children);
  Transforms.select(editor, Editor.end(editor, []));
  editor.insertText("!");
  return { opened, changed: stored.write(editor.children) };
}

const own = (content: string): string =>
  `<p class="paragraph-node normal-paragraph-node" data-subtype="normal">${content}</p>`;

/**
 * One case replaces the first "me" in this string, so none may stand in the markup before the
 * text.
 */
const FONT = '<span data-font="true" style="color:#ABCDEF">me</span>';

// Each row holds a name, the value, and what it becomes with "!" behind its end. In the second one
// the paragraph in single quotes comes back letter for letter.
test.each([
  [
    "paragraphs of another program beside a list of ours",
    '<p>For <strong>you</strong></p><p>and</p><ul class="unordered-list-node"><li class="list-item-node">me</li></ul>',
    `${own("For <b>you</b>")}${own("and")}<ul class="unordered-list-node"><li class="list-item-node">me!</li></ul>`,
  ],
  [
    "paragraphs of ours beside a heading of another program",
    `<h1>A</h1><p class='paragraph-node'>b</p>${own(FONT)}`,
    `<h1 class="paragraph-node heading1-paragraph-node" data-subtype="heading1">A</h1><p class='paragraph-node'>b</p>${own(FONT.replace("me", "me!"))}`,
  ],
  [
    "a picture at the end, behind which the text goes on",
    '<img src="/a.png" class="image-node"/>',
    `<img src="/a.png" class="image-node"/>${own("!")}`,
  ],
])("whoever changes the end of a text keeps the rest: %s", (_, value, expected) => {
  expect(edit(value)).toEqual({ opened: value, changed: expected });
});
