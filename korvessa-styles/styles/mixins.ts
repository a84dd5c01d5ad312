import { isRule } from "korvessa-styles/sheets/definition";
import type { Rule, RuleValue } from "korvessa-styles/sheets/definition";
import variables from "korvessa-styles/styles/variables";
import type { StyleContext, StyleValues } from "korvessa-utilities/common/styles";
import { transparentize } from "korvessa-vendor/polished";

// Each of these gives something to spread into a rule.

export const clearfix = (): Rule => ({ "&:after": { content: '""', display: "table", clear: "both" } });

export const center = (): Rule => ({
  position: "absolute",
  top: "50%",
  left: "50%",
  transform: "translate(-50%, -50%)",
});

const FLEX_ALIGNMENTS: Readonly<Record<string, string>> = {
  left: "flex-start",
  center: "center",
  right: "flex-end",
};

/** A text alignment as the value that places the items of a flex box alike. */
export const alignToFlex = (alignment: string | null | undefined): string | undefined =>
  FLEX_ALIGNMENTS[alignment ?? ""];

export const flexCenter = (): Rule => ({ display: "flex", alignItems: "center", justifyContent: "center" });

export const buttonReset = (): Rule => ({
  border: "none",
  padding: "0",
  background: "transparent",
  "&:hover, &:active": { outline: "0" },
});

type Offset = number | string;

/** An inner shadow. A default holds where the number 0 is given; the text "0" is zero. */
export const boxShadow = (
  color: string | null | undefined,
  amount?: Offset,
  x?: Offset,
  y?: Offset,
  spread?: Offset,
  blur?: Offset,
): Rule => ({
  boxShadow: `${transparentize(amount || 1, color)} ${x || -1}px ${y || -1}px ${blur || 0}px ${spread || 0}px inset`,
});

/** Rules that hold while the element's attribute names the value; the widths of elements are kept there. */
export const elementQuery = (attribute: string, value: string, rules: Rule): Rule => ({
  [`&[${attribute}~="${value}"]`]: rules,
});

/** Rules that hold while the element itself is at least that wide. */
export const minWidth = (size: string, rules: Rule): Rule => elementQuery("min-width", size, rules);

/** Rules that hold while the element itself is at most that wide. Of several that hold, the smallest size wins. */
export const maxWidth = (size: string, rules: Rule): Rule => elementQuery("max-width", size, rules);

/**
 * Rules that hold while the page's layout is at most that wide. Unlike rules in "@global" they concern only the widget
 * that has this sheet, so they may depend on its settings.
 */
export const maxLayoutWidth = (size: string, rules: Rule): Rule => ({
  [`.group-layout[max-width~="${size}"] &`]: rules,
});

/** The same while the layout is at least that wide. */
export const minLayoutWidth = (size: string, rules: Rule): Rule => ({
  [`.group-layout[min-width~="${size}"] &`]: rules,
});

/** Rules for parts of the same view within this one: `child(".item", …)` finds what is drawn as the part "item". */
export const child = (selector: string, rules: Rule): Rule => ({
  [`& ${selector.replace(/\.([\w-]+)/g, '[data-m="$1"]')}`]: rules,
});

export const extendGlobal = <Base extends Rule, Extra extends Rule>(
  base: Base,
  extra: Extra,
): Base & Extra => ({
  ...base,
  ...extra,
});

export const defaultTo = <Value, Fallback>(value: Value, fallback: Fallback): NonNullable<Value> | Fallback =>
  value || fallback;

const onPress = (seconds: number): Rule => ({
  "&:active:after": { animation: `touch-animation ${seconds}s forwards` },
});

/** A ripple under the finger. The animation comes with the application's own style sheet. */
export const touchFeedback = (color: string | null | undefined, opacity = 0.15): Rule => ({
  position: "relative",
  border: "none",
  transition: "color 0.7s",
  "&:focus-visible": { outline: "2px solid currentColor", outlineOffset: -2 },
  "&:after": {
    content: '""',
    position: "absolute",
    top: 0,
    left: 0,
    width: "100%",
    height: "100%",
    pointerEvents: "none",
    borderRadius: "5px",
    opacity: "0",
    background: transparentize(1 - opacity, color),
  },
  "@media (min-width: 1001px)": onPress(0.3),
  [`@media (max-width: ${variables.mediaSizes.tablet})`]: {
    "&:after": {
      top: "50%",
      left: "50%",
      width: 30,
      height: 30,
      margin: "-15px 0 0 -15px",
      borderRadius: "50%",
    },
    ...onPress(0.5),
  },
});

/** Both rules in one: where they meet the extra's values win. */
export function extendStyles(base: Rule | undefined, extra: Rule): Rule {
  const merged: { [key: string]: RuleValue | undefined } = { ...base };
  for (const [key, value] of Object.entries(extra)) {
    const present = merged[key];
    merged[key] = isRule(value) && isRule(present) ? extendStyles(present, value) : value;
  }
  return merged;
}

/** The context in which these values stand wherever one of them stood. */
export const overrideStyleSettings = (context: StyleContext, overrides: StyleValues): StyleContext => {
  const override = (settings: StyleValues): StyleValues =>
    Object.keys(overrides).some((key) => key in settings) ? { ...settings, ...overrides } : settings;
  return {
    ...context,
    settings: override(context.settings),
    globalSettings: override(context.globalSettings),
    inheritedSettings: override(context.inheritedSettings),
    userInheritedSettings: override(context.userInheritedSettings),
    defaultSettings: override(context.defaultSettings),
    userSettings: override(context.userSettings),
  };
};
