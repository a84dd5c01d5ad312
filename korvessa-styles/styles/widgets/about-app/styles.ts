/*
 * Turns a style context into a sheet of a section and a container. The section spreads the shared
 * rules first and then sets its own keys, which win where names meet. Nothing branches on the
 * theme, so differences come in through the context.
 */
import { backgroundOf, boxOf, contentBoxOf, fontOf } from "korvessa-styles/styles/building-blocks";
import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { darken } from "korvessa-vendor/polished";

/** Versions and state of the app, on a ground a little darker than what lies around. */
function aboutApp(context: StyleContext): SheetDefinition {
  // A background chosen for the widget is used as it is; one from around it loses 0.05 of
  // lightness, so #ffffff becomes #f2f2f2. The default of the widget's type is not asked.
  const { settings, userSettings, userInheritedSettings, inheritedSettings, theme } = context;
  // At 14px the i elements get 28px and a bottom margin of 7px. Without a value calc logs a
  // warning, since no fallback is passed.
  const { fontSize } = settings;
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...clearfix(),
      ...backgroundOf(settings),
      ...fontOf(settings),
      ...boxOf(settings),
      height: "auto",
      minHeight: settings.minHeight,
      maxHeight: settings.maxHeight,
      backgroundColor:
        userSettings.backgroundColor ??
        darken(0.05, userInheritedSettings.backgroundColor ?? inheritedSettings.backgroundColor),
      backgroundPosition: "center",
      color: smartColor(context),
      fontWeight: theme.fontWeight,
      textAlign: settings.alignment,
    },
    container: {
      ...clearfix(),
      ...contentBoxOf(settings),
      boxSizing: "border-box",
      "& b": { fontWeight: 600 },
      "& i": { marginBottom: calc(`${fontSize} * 0.5`), fontSize: calc(`${fontSize} * 2`), opacity: 0.5 },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(aboutApp);
