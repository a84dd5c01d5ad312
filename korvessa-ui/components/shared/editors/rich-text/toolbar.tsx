/*
 * Draws the bar of format buttons, either in its own place or floating at the selected text. After
 * a render the hook reads the selection and writes `hidden`, `left` and `top` straight to the
 * element, so moving the bar needs no state and no second render.
 */
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { Range } from "korvessa-vendor/slate";
import { ReactEditor, useSlate } from "korvessa-vendor/slate-react";

const GAP = 8;

/** Floats above the selected text, or below it where the window ends; without any it is hidden. */
function useFloating(isPopover: boolean) {
  const editor = useSlate();
  const elementRef = useRef<HTMLDivElement>(null);
  // Once the text is drawn too: it stands behind the toolbar in the page.
  useEffect(() => {
    const element = elementRef.current;
    const { selection } = editor;
    if (!element || !isPopover) return;
    element.hidden = !selection || Range.isCollapsed(selection);
    // A hidden element has no offset parent and no size, so `hidden` must be set before anything
    // is measured.
    const frame = element.offsetParent;
    if (element.hidden || !selection || !frame) return;
    const text = ReactEditor.toDOMRange(editor, selection).getBoundingClientRect();
    const outer = frame.getBoundingClientRect();
    const left = Math.min(text.left - outer.left, outer.width - element.offsetWidth);
    element.style.left = `${Math.max(0, left)}px`;
    // Counted from the top of the window: text at 30 under a bar 40 high gives 30 - 40 - 8 = -18,
    // so the bar goes below the text instead.
    const above = text.top - element.offsetHeight - GAP;
    element.style.top = `${(above < 0 ? text.bottom + GAP : above) - outer.top}px`;
  });
  return elementRef;
}

type Props = Readonly<{ isPopover?: boolean | undefined; className?: string; children: ReactNode }>;

export function Toolbar({ isPopover = false, className, children }: Props) {
  const elementRef = useFloating(isPopover);
  return (
    <div
      ref={elementRef}
      role="toolbar"
      aria-label="Format"
      className={clsx(isPopover ? "editor-toolbar-popover" : "editor-toolbar", className)}
    >
      <div className="editor-button-bar">{children}</div>
    </div>
  );
}
