import {
  blocksToChange,
  closest,
  selectedBlocks,
} from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { Transforms } from "korvessa-vendor/slate";
import type { Editor, NodeEntry, Path } from "korvessa-vendor/slate";
import type { Paragraph, Subtype } from "korvessa-vendor/slate/nodes";
import { createParagraph } from "./html";

export const getBlock = (editor: Editor): NodeEntry<Paragraph> | undefined => closest(editor, "paragraph");

/** What the selected paragraphs, or items of lists, are: text or a heading. */
export const getSubtype = (editor: Editor): Subtype | undefined => selectedBlocks(editor)[0]?.[0].subtype;

export function setSubtype(editor: Editor, subtype: Subtype): void {
  for (const [, at] of blocksToChange(editor)) Transforms.setNodes(editor, { subtype }, { at });
}

/** Puts an empty paragraph at a place, and the caret into it. */
export function insertBlock(editor: Editor, at: Path, data: Partial<Paragraph> = {}): void {
  Transforms.insertNodes(editor, { ...createParagraph(), ...data }, { at, select: true });
}
