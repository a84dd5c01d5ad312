import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { lighten } from "korvessa-vendor/polished";

/** The rich-text editor inside the element that has this rule: its ground, text and corners are those of the inputs beside it. */
export function richTextEditorStyles(context: StyleContext): Rule {
  return {
    "& .editor": {
      "--field": lighten(0.05, backgroundUnder(context)),
      "--radius": context.settings.borderRadius,
      color: smartColor(context),
    },
    "& .editor-content": rteTextStyles(context),
  };
}
