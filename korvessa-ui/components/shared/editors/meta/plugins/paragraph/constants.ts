/*
 * Holds what each kind of paragraph is called in classes, tags and the picker, in tables with the
 * same five keys. Classes and tags serve both writing and reading.
 */
import { table } from "korvessa-utilities/constants/table";
import type { Subtype } from "korvessa-vendor/slate/nodes";

export const PARAGRAPH = "paragraph";
export const PARAGRAPH_CLASS = "paragraph-node";
export const SOFT_BREAK_CLASS = "m-soft-break";

export const PARAGRAPH_CLASSES = table({
  normal: "normal-paragraph-node",
  heading1: "heading1-paragraph-node",
  heading2: "heading2-paragraph-node",
  heading3: "heading3-paragraph-node",
  heading4: "heading4-paragraph-node",
});

export const PARAGRAPH_TAGS = table({
  normal: "p",
  heading1: "h1",
  heading2: "h2",
  heading3: "h3",
  heading4: "h4",
});

export const PARAGRAPH_OPTIONS = table({
  normal: "Normal",
  heading1: "Heading 1",
  heading2: "Heading 2",
  heading3: "Heading 3",
  heading4: "Heading 4",
});

/** How much larger than the text around it each kind of paragraph is. */
export const PARAGRAPH_SIZES_MULTIPLIERS = table({
  normal: 1,
  heading1: 2.1,
  heading2: 1.8,
  heading3: 1.5,
  heading4: 1.2,
});

/**
 * The position is also the digit of the shortcut: Alt+Shift+0 gives normal, Alt+Shift+2 gives
 * heading2. Moving an entry moves its key.
 */
export const SUBTYPES: readonly Subtype[] = ["normal", "heading1", "heading2", "heading3", "heading4"];
