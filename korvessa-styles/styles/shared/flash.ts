import kit from "korvessa-styles/styles/kit";
import { linkColor } from "korvessa-styles/styles/look";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** The colours of notices. The component kit draws them outside of every widget. */
export const flash = (context: StyleContext): Rule => {
  const color = smartColor(context);
  return {
    [kit.notice]: {
      backgroundColor: backgroundUnder(context),
      // On a dark page its shadow is not seen.
      border: `1px solid ${rgba(color, 0.2)}`,
      [`& ${kit.noticeTitle}, & ${kit.noticeDescription}, & ${kit.noticeClose}`]: { color },
      "& a": { color: linkColor(context) },
    },
  };
};
