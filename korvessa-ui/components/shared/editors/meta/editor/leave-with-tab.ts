import type { KeyboardEvent } from "korvessa-vendor/react";
import type { Editor } from "korvessa-vendor/slate";

/**
 * The texts that the next Tab leaves: after Escape, and as long as somebody has only come there with Tab. So nobody who
 * uses the keyboard alone is caught in a text, or changes it on their way through a form.
 */
const leaving = new WeakSet<Editor>();

/** Those in which the Tab that is still pressed was pressed. */
const pressing = new WeakSet<Editor>();

const isTab = (event: KeyboardEvent): boolean => event.key === "Tab" && !event.altKey && !event.ctrlKey;

/** Answers whether a pressed key leaves the text, so that none of the editor's features may take it. */
export function leavesWith(event: KeyboardEvent, editor: Editor): boolean {
  if (event.key === "Shift") return false;
  const isLeaving = leaving.delete(editor);
  if (event.key === "Escape") leaving.add(editor);
  if (!isTab(event)) return false;
  if (!isLeaving) pressing.add(editor);
  return isLeaving;
}

/** Whose Tab was pressed elsewhere has just come with it. */
export function noteReleased(event: KeyboardEvent, editor: Editor): void {
  if (event.key === "Tab" && !pressing.delete(editor)) leaving.add(editor);
}
