/*
 * Lays out the details of a lead as one constant rule. It needs no context, because its colours,
 * spaces and small text come from custom properties that the page must define. Notes and messages
 * keep the line breaks that were typed, and break long words rather than overflow. An empty block
 * of notes is hidden, so that its margins leave no gap.
 */
import type { Rule } from "korvessa-styles/styles/style-module";

/**
 * Shared by the small print of notes, messages and interactions; the last two also turn it into a
 * block. Neither variable has a fallback, so where one is not defined the text inherits its colour
 * or size from the element around it.
 */
const quiet: Rule = { color: "var(--quiet)", fontSize: "var(--text-xs)" };

/** What belongs to the details of a lead: who looks after them, the staff's notes, and what has happened. */
export const leadDetailsStyles: Rule = {
  "& .assigned-to-info": {
    display: "flex",
    flexWrap: "wrap",
    alignItems: "center",
    gap: "var(--space-2)",
    margin: "var(--space-4) 0",
    "& .photo": { width: 32, height: 32, flex: "none", borderRadius: "var(--portrait)", fontSize: 12 },
    "& .name": { flex: "1 1 140px" },
    "& select": { width: "auto", flex: "1 1 180px" },
  },
  "& .lead-details-notes": {
    margin: "var(--space-4) 0",
    "&:empty": { display: "none" },
    "& p": { margin: "var(--space-1) 0", whiteSpace: "pre-wrap", overflowWrap: "anywhere" },
    "& textarea": { display: "block", width: "100%", margin: "var(--space-2) 0", boxSizing: "border-box" },
    "& footer": {
      display: "flex",
      flexWrap: "wrap",
      alignItems: "center",
      justifyContent: "space-between",
      gap: "var(--space-2)",
    },
    "& small": quiet,
  },
  "& .scanDetails_notesText, & .scanDetails_messagesText": {
    margin: "var(--space-4) 0",
    "& blockquote": {
      margin: "var(--space-2) 0 0",
      padding: "var(--space-2) var(--space-3)",
      borderRadius: "var(--radius)",
      backgroundColor: "var(--tint)",
      whiteSpace: "pre-wrap",
      overflowWrap: "anywhere",
    },
    "& small": { display: "block", ...quiet },
  },
  "& .leads-interactions-list": {
    margin: "var(--space-2) 0 0",
    padding: 0,
    listStyle: "none",
    "& li": { display: "flex", gap: "var(--space-2)", padding: "var(--space-2) 0" },
    "& li + li": { borderTop: "1px solid var(--line)" },
    "& i": { flex: "none", width: "1.5em", marginTop: 3, textAlign: "center", color: "var(--quiet)" },
    "& small": { display: "block", ...quiet },
  },
};
