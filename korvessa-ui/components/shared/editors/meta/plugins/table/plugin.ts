/*
 * Keeps a document down to a single table and turns inserted plain text into lines with breaks
 * between them. The normalizer hands nodes below the root to the one it replaces and treats the
 * root by its own rule. Tab goes from cell to cell through the table helpers.
 */
import { isOfType } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import type { EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { Transforms } from "korvessa-vendor/slate";
import type { Editor } from "korvessa-vendor/slate";
import { createTable, moveToCell } from "./helpers";

const isTable = isOfType("table");

/** The document is one table, whatever happens: its cells hold the text. */
function keepTable(editor: Editor): boolean {
  const { children } = editor;
  const first = children.findIndex(isTable);
  if (first < 0) {
    Transforms.insertNodes(editor, createTable(1, 1), { at: [0], select: true });
    return true;
  }
  // One child goes per call. The removal makes Slate look at the root again, and so the next one
  // goes: of [text, table, text] first index 0 is removed, then index 1, and the table is left.
  const stray = children.findIndex((_, index) => index !== first);
  if (stray < 0) return false;
  Transforms.removeNodes(editor, { at: [stray] });
  return true;
}

/** An editor with this plugin holds exactly one table. */
export const tablePlugin: EditorPlugin = {
  type: "table",
  takesTab: true,
  extend(editor) {
    const { normalizeNode } = editor;
    editor.normalizeNode = (entry, options) => {
      if (entry[1].length > 0) normalizeNode(entry, options);
      else keepTable(editor);
    };
    editor.insertData = (data) =>
      data
        .getData("text/plain")
        .split(/\r?\n/)
        .forEach((line, index) => {
          if (index > 0) editor.insertBreak();
          editor.insertText(line);
        });
  },
  onKeyDown: (event, editor) =>
    event.key === "Tab" && !event.altKey && !event.ctrlKey && moveToCell(editor, event.shiftKey),
};
