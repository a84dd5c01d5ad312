import type { StyleValues } from "korvessa-utilities/common/styles";
import type { ComponentType, DragEvent, KeyboardEvent } from "korvessa-vendor/react";
import type { Editor } from "korvessa-vendor/slate";

/** What one feature adds to an editor. Its rules for the stored form stand beside it, in `html`. */
export type EditorPlugin = Readonly<{
  type: string;
  /** Tab does something in the text, and leads out of it only after Escape. */
  takesTab?: true;
  /** Changes how the editor itself works: what it keeps in order, what a paste does. */
  extend?: (editor: Editor) => void;
  /** Answers true when the key has done its work. */
  onKeyDown?: (event: KeyboardEvent<HTMLElement>, editor: Editor) => boolean;
  /** Answers true when it has taken what was dropped. */
  onDrop?: (event: DragEvent<HTMLElement>, editor: Editor) => boolean;
}>;

/** What each control of the toolbar is told. It finds the editor itself by `useSlate`. */
export type ControlProps = Readonly<{
  /** The settings that hold around the text. */
  inheritedSettings?: StyleValues | undefined;
  /** What lies behind the text. */
  defaultHighlightColor?: string | undefined;
}>;

/** A feature with its place in the toolbar. */
export type EditorControl = Readonly<{
  plugin: EditorPlugin | readonly EditorPlugin[];
  Control: ComponentType<ControlProps>;
}>;
