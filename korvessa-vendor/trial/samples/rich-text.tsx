/*
 * Draws an editor with undo history and one paragraph.
 */
import { useState } from "korvessa-vendor/react";
import { createEditor } from "korvessa-vendor/slate";
import { withHistory } from "korvessa-vendor/slate-history";
import { Editable, Slate, withReact } from "korvessa-vendor/slate-react";

/**
 * The literal types are needed: as plain strings, these would not fit the editor's element types.
 */
const initial = [
  { type: "paragraph" as const, subtype: "normal" as const, children: [{ text: "Write here" }] },
];

export default function RichText() {
  // Created once, since the editor holds the text and its history.
  const [editor] = useState(() => withHistory(withReact(createEditor())));
  return (
    <Slate editor={editor} initialValue={initial}>
      <Editable />
    </Slate>
  );
}
