/*
 * Checks how typed text turns into tokens, where the caret stands afterwards and how a step back
 * deletes a plain token. Each test reads markup into an editor with the mail controls, types into
 * it and compares the markup written from it.
 */
import { createRichEditor } from "korvessa-ui/components/shared/editors/meta/editor/create-editor";
import mjml from "korvessa-ui/components/shared/editors/meta/serializers/mjml/mjml";
import { CONTROL_SETS } from "korvessa-ui/components/shared/editors/rich-text/controls";
import { Editor, Transforms } from "korvessa-vendor/slate";
import type { RichNode } from "korvessa-vendor/slate/nodes";
import { expect, test } from "vitest";

const isContent = (node: object): node is RichNode => "type" in node || "text" in node;

function open(value: string): Editor {
  const editor = createRichEditor(CONTROL_SETS.mail.flatMap(({ plugin }) => plugin));
  editor.children = mjml.deserialize(value);
  return editor;
}

/**
 * Letters go in one by one, so the normalizer sees each unfinished state of a token, as it does
 * with a real writer.
 */
function type(editor: Editor, text: string): void {
  for (const letter of text) editor.insertText(letter);
}

/**
 * Wrappers, classes and subtypes are cut out, so the expected strings show just the structure and
 * the text.
 */
const written = (editor: Editor): string =>
  mjml
    .serialize(editor.children.filter(isContent))
    .replaceAll(/<\/?mj-text>| class="[^"]*"| data-subtype="\w+"/g, "");

const BUTTON = '<p-link-button href="/a">Go on</p-link-button>';

test.each([
  ["a whole element", BUTTON, `<p>ab</p>${BUTTON}<p>!cd</p>`],
  [
    "the short form of one",
    "<p-auth-link-button/>",
    '<p>ab</p><p-auth-link-button linkto="appHost"></p-auth-link-button><p>!cd</p>',
  ],
  ["an element that is no token", "<p-nothing/>", "<p>ab&lt;p-nothing/&gt;!cd</p>"],
])(
  "of what is typed letter by letter, %s becomes what it says, and the text goes on behind it",
  (_, typed, expected) => {
    const editor = open("<p>abcd</p>");
    // The caret stands between "ab" and "cd". The "!" typed last marks where it is once the
    // element has been replaced.
    Transforms.select(editor, { path: [0, 0], offset: 2 });
    type(editor, `${typed}!`);
    expect(written(editor)).toBe(expected);
  },
);

test("a component at the end of the text has a paragraph behind it to go on in", () => {
  const editor = open("<p>ab</p>");
  Transforms.select(editor, Editor.end(editor, []));
  type(editor, `${BUTTON}!`);
  expect(written(editor)).toBe(`<p>ab</p>${BUTTON}<p>!</p>`);
});

test("a step back removes a text token as a whole", () => {
  const editor = open("<p>Dear </p>");
  Transforms.select(editor, Editor.end(editor, []));
  type(editor, "{{ community_name }}");
  editor.deleteBackward("character");
  expect(written(editor)).toBe("<p>Dear </p>");
  type(editor, "{{ community_name }}, hi");
  // The text ", hi" takes four steps, and the fifth removes the whole token.
  for (let step = 0; step < 5; step++) editor.deleteBackward("character");
  expect(written(editor)).toBe("<p>Dear </p>");
});
