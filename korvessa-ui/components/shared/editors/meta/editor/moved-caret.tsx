import { useLayoutEffect, useRef } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import type { Editor } from "korvessa-vendor/slate";
import { ReactEditor, useSlate } from "korvessa-vendor/slate-react";
import { syncSelection } from "./sync-selection";

type Place = Readonly<Pick<Selection, "anchorNode" | "anchorOffset" | "focusNode" | "focusOffset">>;

/** Where the browser's selection was when an editor last changed, or was last drawn. */
const PLACES = new WeakMap<Editor, Place>();

function rememberCaret(editor: Editor): void {
  const selection = globalThis.getSelection?.();
  if (!selection) return;
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
  PLACES.set(editor, { anchorNode, anchorOffset, focusNode, focusOffset });
}

function hasMoved(editor: Editor): boolean {
  const selection = globalThis.getSelection?.();
  const place = PLACES.get(editor);
  if (!selection || !place) return false;
  return (
    selection.anchorNode !== place.anchorNode ||
    selection.anchorOffset !== place.anchorOffset ||
    selection.focusNode !== place.focusNode ||
    selection.focusOffset !== place.focusOffset
  );
}

export function watchCaret(editor: Editor): void {
  const { apply } = editor;
  editor.apply = (operation) => {
    apply(operation);
    rememberCaret(editor);
  };
}

function TakeMovedCaret() {
  const editor = useSlate();
  const drawnRef = useRef(editor.children);
  useLayoutEffect(() => {
    const isSameText = drawnRef.current === editor.children;
    drawnRef.current = editor.children;
    if (isSameText && hasMoved(editor) && !ReactEditor.isComposing(editor)) syncSelection(editor);
  });
  return null;
}

/**
 * Stands around the text of an editor. Whenever the library draws, it puts the browser's selection to where it last knew
 * it: the caret of somebody who has just clicked elsewhere would jump back, and what they type would land there. So what
 * has moved since is taken over first.
 */
export function KeepMovedCaret({ children }: Readonly<{ children: ReactNode }>) {
  const editor = useSlate();
  useLayoutEffect(() => rememberCaret(editor));
  return (
    <>
      <TakeMovedCaret />
      {children}
    </>
  );
}
