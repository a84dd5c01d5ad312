import { createRichEditor } from "korvessa-ui/components/shared/editors/meta/editor/create-editor";
import mjml from "korvessa-ui/components/shared/editors/meta/serializers/mjml/mjml";
import { CONTROL_SETS } from "korvessa-ui/components/shared/editors/rich-text/controls";
import { Editor, Transforms } from "korvessa-vendor/slate";
import type { RichNode } from "korvessa-vendor/slate/nodes";
import { expect, test } from "vitest";

const isContent = (node: object): node is RichNode => "type" in node || "text" in node;

test.each([
  [
    "a whole element",
    '<p-link-button href="/a">Go on</p-link-button>',
    '<p>ab</p><p-link-button href="/a">Go on</p-link-button>',
  ],
  [
    "the short form of one",
    "<p-auth-link-button/>",
    '<p>ab</p><p-auth-link-button linkto="appHost"></p-auth-link-button>',
  ],
  ["an element that is no token", "<p-nothing/>", "<p>ab&lt;p-nothing/&gt;</p>"],
])("of what is typed letter by letter, %s becomes what it says", (_, typed, expected) => {
  const editor = createRichEditor(CONTROL_SETS.mail.flatMap(({ plugin }) => plugin));
  editor.children = mjml.deserialize("<p>ab</p>");
  Transforms.select(editor, Editor.end(editor, []));
  for (const letter of typed) editor.insertText(letter);
  const written = mjml.serialize(editor.children.filter(isContent));
  const bare = written.replaceAll(/<\/?mj-text>| class="[^"]*"| data-subtype="\w+"/g, "");
  expect(bare.replace(/<p><\/p>$/, "")).toBe(expected);
});
