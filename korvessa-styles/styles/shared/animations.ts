import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { rgba } from "korvessa-vendor/polished";

/** The ripple under a finger: it spreads over a control, on narrow screens from its middle. */
export const touchAnimation = (): Rule => ({
  "@media (min-width: 1001px)": {
    "@keyframes touch-animation": {
      "0%": { transform: "scale(1)" },
      "5%, 20%": { opacity: 1 },
      "100%": { opacity: 0, transform: "scale(1.5, 2)" },
    },
  },
  "@media (max-width: 1000px)": {
    "@keyframes touch-animation": {
      "0%": { opacity: 1, transform: "scale(0.1)" },
      "100%": { opacity: 0, transform: "scale(12)" },
    },
  },
});

/** Views name these animations; they hold wherever the page-wide sheet does. */
export function animations({
  settings,
  theme: { colors },
}: Pick<StyleContext, "settings" | "theme">): SheetDefinition {
  const off = { background: rgba(settings.fontColor, 0.5), boxShadow: "none" };
  const on = { background: colors.primary, boxShadow: `0 0 5px 1px ${colors.primary}` };
  const ring = (size: string, alpha: number) => ({
    boxShadow: `0 0 0 ${size} ${rgba(colors.primary, alpha)}`,
  });
  return {
    "@keyframes blinkLiveIndicator": { "0%": off, "5%, 50%": on, "55%": off },
    "@keyframes fadeOut": { "100%": { opacity: "0" } },
    "@keyframes pulsatePrimary": { "0%": ring("0", 0.35), "40%": ring("15px", 0) },
  };
}
