import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** Long texts that show their end only when asked. */
export const truncateTextStyles = (context: StyleContext): Rule => ({
  "& .truncate-text__truncated": {
    color: smartColor(context),
    fontSize: context.settings.fontSize,
    textAlign: "left",
  },
  "& .truncate-text__action": {
    display: "inline-block",
    marginTop: 10,
    outline: "none",
    cursor: "pointer",
    fontSize: 13,
    fontWeight: "600",
    textTransform: "uppercase",
  },
});
