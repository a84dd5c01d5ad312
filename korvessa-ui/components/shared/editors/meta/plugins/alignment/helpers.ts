import {
  blocksToChange,
  isOfType,
  selectedBlocks,
} from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { Transforms } from "korvessa-vendor/slate";
import type { Editor } from "korvessa-vendor/slate";
import { table } from "korvessa-utilities/constants/table";

export const ALIGNMENTS = table({
  left: { label: "Align left", icon: "align-left", key: "l" },
  center: { label: "Align centre", icon: "align-center", key: "c" },
  right: { label: "Align right", icon: "align-right", key: "r" },
});

export type Alignment = keyof typeof ALIGNMENTS;

const isImage = isOfType("image");

/** Aligns the selected blocks, and the pictures among them. */
export function markStrategy(editor: Editor, alignment: Alignment): void {
  for (const [, at] of blocksToChange(editor)) Transforms.setNodes(editor, { alignment }, { at });
  Transforms.setNodes(editor, { alignment }, { match: (node) => isImage(node) && !node.inline, voids: true });
}

/** Whether the selected blocks show the alignment; one without its own shows what it inherits. */
export function hasAlignment(editor: Editor, alignment: Alignment, inherited: unknown): boolean {
  const blocks = selectedBlocks(editor);
  return (
    blocks.length > 0 && blocks.every(([block]) => (block.alignment ?? inherited ?? "left") === alignment)
  );
}
