import type { Rule } from "korvessa-styles/sheets/definition";
import { url } from "korvessa-styles/styles/utils/url";
import type { StyleContext, StyleValues } from "korvessa-utilities/common/styles";

// Settings come in groups that most sheets write alike. Each of these is to be spread into a rule.

const four = (...values: readonly (string | undefined)[]): string | undefined =>
  values.every((value) => value === undefined) ? undefined : values.map((value) => value || "0").join(" ");

export const marginOf = (settings: StyleValues): Rule => ({
  margin: four(settings.marginTop, settings.marginRight, settings.marginBottom, settings.marginLeft),
});

export const paddingOf = (settings: StyleValues): Rule => ({
  padding: four(settings.paddingTop, settings.paddingRight, settings.paddingBottom, settings.paddingLeft),
});

export const backgroundOf = (settings: StyleValues): Rule => ({
  backgroundColor: settings.backgroundColor,
  backgroundImage: url(settings.backgroundImage),
  backgroundSize: settings.backgroundSize,
  backgroundRepeat: settings.backgroundRepeat,
});

export const borderOf = (settings: StyleValues): Rule => ({
  borderRadius: settings.borderRadius,
  borderStyle: settings.borderStyle,
  borderWidth: settings.borderWidth,
  borderColor: settings.borderColor,
});

/** The same for a widget that takes over the whole community's border: it has the colour that was chosen with it. */
export const frameOf = ({
  settings,
  userSettings,
  globalSettings,
}: Pick<StyleContext, "settings" | "userSettings" | "globalSettings">): Rule => {
  const isOwn = userSettings.borderWidth !== undefined || userSettings.borderStyle !== undefined;
  return {
    ...borderOf(settings),
    borderColor: settings.borderColor ?? (isOwn ? undefined : globalSettings.borderColor),
  };
};

/** The place that a widget takes: its width and what stands free around and inside it. */
export const boxOf = (settings: StyleValues): Rule => ({
  boxSizing: "border-box",
  width: settings.widgetWidth,
  ...marginOf(settings),
  ...paddingOf(settings),
});

const asLength = (margin = "0"): string => (Number.parseFloat(margin) ? margin : "0px");

/**
 * The sides of what is as wide as the page: its content stands in the page's column, below the title and the site's
 * name. Sides that people have chosen stay as they are.
 */
export const columnSidesOf = ({ userSettings }: Pick<StyleContext, "userSettings">): Rule => {
  const { paddingLeft, paddingRight, marginLeft, marginRight } = userSettings;
  return {
    paddingLeft: paddingLeft ?? `max(0px, calc(var(--edge) - ${asLength(marginLeft)}))`,
    paddingRight: paddingRight ?? `max(0px, calc(var(--edge) - ${asLength(marginRight)}))`,
  };
};

/** How much of a widget's box its content takes. */
export const contentWidthOf = (settings: StyleValues): Rule => ({
  width: settings.contentWidth,
  maxWidth: settings.contentMaxWidth,
});

/** The part inside a widget's box that holds its content, in the middle. */
export const contentBoxOf = (settings: StyleValues): Rule => ({
  ...contentWidthOf(settings),
  marginLeft: "auto",
  marginRight: "auto",
});

/** How high an element may be. */
export const heightsOf = ({ minHeight, maxHeight }: StyleValues): Rule => ({ minHeight, maxHeight });

export const fontOf = (settings: StyleValues): Rule => ({
  fontFamily: settings.fontFamily,
  fontSize: settings.fontSize,
  fontWeight: settings.fontWeight,
  lineHeight: settings.lineHeight,
});

/** The font of texts that have settings of their own. */
export const fontFor = (
  kind: "heading" | "subheading" | "link" | "menu" | "button" | "dropdown",
  settings: StyleValues,
): Rule => ({
  fontFamily: settings[`${kind}FontFamily`],
  fontSize: settings[`${kind}FontSize`],
  fontWeight: settings[`${kind}FontWeight`],
  lineHeight: settings[`${kind}LineHeight`],
});
