import { defaultInput } from "korvessa-styles/styles/shared/forms";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { buttonReset } from "korvessa-styles/styles/mixins";
import { rgba } from "korvessa-vendor/polished";

/** The rich-text editor inside the element that has this rule. */
export function richTextEditorStyles(context: StyleContext): Rule {
  const { settings } = context;
  const color = smartColor(context);
  return {
    // Its toolbar and its text have borders of their own, in line with those of other fields.
    "& .editor": { margin: "0 -1px" },
    "& .editor:not(.m-focused)": { borderColor: "transparent" },
    "& .editor-content": {
      extend: [rteTextStyles(context), defaultInput(context)],
      minHeight: 90,
      "&.m-collapsable:not(.m-collapsable-active)": { minHeight: 40 },
    },
    "& .editor-toolbar": {
      display: "flex",
      flexWrap: "wrap",
      gap: 2,
      padding: 5,
      border: `1px solid ${rgba(color, 0.45)}`,
      borderBottom: "none",
      "& button": {
        ...buttonReset(),
        minWidth: 32,
        height: 32,
        borderRadius: 3,
        color,
        cursor: "pointer",
        "&:hover, &.active": { backgroundColor: rgba(color, 0.1) },
        "&.active": { color: settings.buttonBackgroundColor },
      },
    },
    "& .editor-button-bar": { display: "flex", flexWrap: "wrap" },
  };
}
