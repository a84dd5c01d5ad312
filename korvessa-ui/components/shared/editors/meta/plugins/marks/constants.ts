import { table } from "korvessa-utilities/constants/table";
import type { MarkName } from "korvessa-vendor/slate/nodes";

/** Each mark of characters: its element, the icon of its button, and the key that sets it together with Ctrl or Cmd. */
export const MARKS = table({
  bold: { tag: "b", icon: "bold", label: "Bold", key: "b" },
  italic: { tag: "em", icon: "italic", label: "Italic", key: "i" },
  underline: { tag: "u", icon: "underline", label: "Underline", key: "u" },
  strikethrough: { tag: "strike", icon: "strikethrough", label: "Strikethrough", key: undefined },
  superscript: { tag: "sup", icon: "superscript", label: "Superscript", key: undefined },
  subscript: { tag: "sub", icon: "subscript", label: "Subscript", key: undefined },
});

export const MARK_NAMES: readonly MarkName[] = [
  "bold",
  "italic",
  "underline",
  "strikethrough",
  "superscript",
  "subscript",
];

/** The class by which a list item as a whole has the mark, its bullet or number included. */
export const markClass = (mark: MarkName): string => `${mark}-node`;
