import { useLayoutEffect, useRef } from "korvessa-vendor/react";
import { ReactEditor, useSlateStatic } from "korvessa-vendor/slate-react";
import type { RichNode } from "korvessa-vendor/slate/nodes";

const GAP = 6;

/** Places an element of the editor's frame below a node of its text, within the width of the frame. */
export function useBeside(node: RichNode) {
  const editor = useSlateStatic();
  const elementRef = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = elementRef.current;
    const frame = element?.offsetParent;
    if (!element || !frame) return;
    const outer = frame.getBoundingClientRect();
    const inner = ReactEditor.toDOMNode(editor, node).getBoundingClientRect();
    const left = Math.min(inner.left - outer.left, outer.width - element.offsetWidth - GAP);
    element.style.left = `${Math.max(GAP, left)}px`;
    element.style.top = `${inner.bottom - outer.top + GAP}px`;
  });
  return elementRef;
}
