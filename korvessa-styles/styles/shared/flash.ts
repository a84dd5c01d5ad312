import kit from "korvessa-styles/styles/kit";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";

/** The colours of notices. The component kit draws them outside of every widget. */
export const flash = (context: StyleContext): Rule => {
  const color = smartColor(context);
  return {
    [kit.notice]: {
      backgroundColor: backgroundUnder(context),
      [`& ${kit.noticeTitle}, & ${kit.noticeDescription}, & ${kit.noticeClose}`]: { color },
      "& a": { color: context.settings.linkFontColor },
    },
  };
};
