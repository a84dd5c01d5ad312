import { createParagraph } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import type { Node } from "korvessa-vendor/slate";
import type { Paragraph, RichNode } from "korvessa-vendor/slate/nodes";
import { isOfType } from "./helpers";

/** Behind these nobody could write. */
const needsFollower = isOfType("image", "flow", "table", "thematic-change", "token");

const isAttachment = (node: Node): boolean => isOfType("image")(node) && node.attachment === true;

/** It is stored only when somebody writes into it. */
export const createSpareParagraph = (): Paragraph => ({ ...createParagraph(), spare: true });

/** Where a document needs a paragraph to go on in: at its end, before its attachments. Nothing when it has one. */
export function placeOfLastParagraph(nodes: readonly Node[]): number | undefined {
  const end = nodes.findLastIndex((node) => !isAttachment(node)) + 1;
  const last = nodes[end - 1];
  return last && !needsFollower(last) ? undefined : end;
}

/** The document with that paragraph. */
export function withLastParagraph(nodes: readonly RichNode[]): RichNode[] {
  const at = placeOfLastParagraph(nodes);
  return at === undefined ? [...nodes] : nodes.toSpliced(at, 0, createSpareParagraph());
}
