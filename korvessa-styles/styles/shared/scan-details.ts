/*
 * Lays a `.scanDetails` block over the shared lead details. Sizes and the portrait's shape are
 * read from `parts`; the standard forms and button are built from `context` only where `parts`
 * brings none. With a single argument `parts` is the context itself.
 */
import standardButton from "korvessa-styles/styles/shared/button";
import standardForms from "korvessa-styles/styles/shared/forms";
import { leadDetailsStyles } from "korvessa-styles/styles/shared/lead-details";
import type { Parts, Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";

/**
 * Mixed from `currentcolor`, so the line follows the text colour of whatever element it is put on.
 * The textarea appends `!important` to this string, so it must stay a plain shorthand without one
 * of its own.
 */
const border = "1px solid color-mix(in srgb, currentcolor 20%, transparent)";

/** What is shown of somebody whose badge has been scanned, in the colour of the page: it may be dark. */
export function scanDetailsStyles(
  context: StyleContext,
  parts: Parts<{ forms: Rule; button: SheetWith<"button"> }> = context,
): Rule {
  // The size goes into a sum as text: with "14px" the name asks `calc` for "14px + 4" and the
  // small print for "14px - 3".
  const { fontSize, portraitShape } = parts.settings;
  // The spread stands first: a key that both have is taken whole from below, not merged.
  return {
    ...leadDetailsStyles,
    "& .scanDetails": {
      "& .scanDetails_info": {
        margin: "0 auto",
        padding: 20,
        backgroundColor: "color-mix(in srgb, currentcolor 3%, transparent)",
        border,
        textAlign: "center",
      },
      "& .scanDetails_image": { width: 85, height: 85, borderRadius: portraitShape, objectFit: "cover" },
      "& .scanDetails_name": { fontSize: calc(`${fontSize} + 4`), fontWeight: "bold" },
      "& .scanDetails_company": { textTransform: "uppercase", color: "var(--quiet)" },
      "& .scanDetails_email, & .scanDetails_tel": { textDecoration: "underline" },
      "& .scanDetails_notes": {
        extend: parts.forms ?? standardForms(context),
        "& textarea": {
          width: "100%",
          border: `${border} !important`,
          boxShadow: "none !important",
        },
      },
      "& .scanDetails-textarea-input": { width: "100%", border },
      "& .scanDetails_notesText, & .scanDetails_messagesText, & .scanDetails_capacity": {
        "& b, & strong": { fontWeight: "800" },
      },
      "& .scanDetails_save, & .scanDetails_saveAndScan": {
        extend: (parts.button ?? standardButton(context)).button,
        width: "100%",
      },
      "& .scanDetails_interactions": {
        paddingLeft: 20,
        listStyle: "disc",
        "& small": { fontSize: calc(`${fontSize} - 3`), color: "var(--quiet)" },
      },
    },
  };
}
