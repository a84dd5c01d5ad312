/*
 * Lays the map's own rules over the shared flexlist styles: the section and the container each
 * extend their flexlist counterpart and add what toolbar, shapes, search preview and results need.
 * Two colours are settled first, the button background and the ground under the widget, and the
 * others that must fit them are derived from these. Ready-made values in the parts go before those
 * worked out here.
 */
import kit from "korvessa-styles/styles/kit";
import { buttonTextColor } from "korvessa-styles/styles/look";
import { flexListStyles } from "korvessa-styles/styles/shared/flexlist";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { darken } from "korvessa-vendor/polished";

type Computed = { buttonBackground: string; flexList: SheetWith<"section" | "container"> };

/** The venue's map with its toolbar, search and results. */
function fullMap(context: StyleContext, parts: Parts<Computed> = context): SheetDefinition {
  const { settings, userSettings, userInheritedSettings, inheritedSettings } = parts;
  // Built only when the caller has not passed it; both the section and the container below are
  // taken from this one sheet.
  const flexList = parts.flexList ?? flexListStyles(context);
  // The nearest choice wins: the caller's, then the one people made on this widget, then the one
  // they made further out, then the inherited one. Only null and undefined fall through to the
  // next step.
  const buttonBackground =
    parts.buttonBackground ??
    userSettings.buttonBackgroundColor ??
    userInheritedSettings.buttonBackgroundColor ??
    inheritedSettings.buttonBackgroundColor;
  // The text colour is asked for with the background found above put into the settings, because
  // settings may hold another one and the select is painted with this one.
  const selectColor = buttonTextColor({
    ...parts,
    settings: { ...settings, buttonBackgroundColor: buttonBackground },
  });
  // Lines and surfaces are set off from this ground by darkening it: 0.07 for the line below a
  // result, 0.12 for the search preview.
  const ground = backgroundUnder(parts);
  // Read from what people have set themselves, with no fallback. Points take it as text colour,
  // rectangles as fill and stroke.
  const shapeColor = userSettings.secondaryBackgroundColor;
  // A result has a line at its lower edge only: borderWidth 0 clears the four sides and
  // borderBottomWidth then sets one again, so the two must keep this order.
  const { borderWidth, borderStyle, fontFamily } = settings;
  return {
    "@global": { ".group-layout": {} },
    section: {
      extend: flexList.section,
      "& .toolbar_buttons .maps_select": {
        backgroundColor: buttonBackground,
        borderColor: buttonBackground,
        color: selectColor,
        fontFamily: settings.buttonFontFamily,
        [`& ${kit.selectContent}`]: {
          background: "transparent",
          boxShadow: "none",
          color: selectColor,
          fontSize: settings.buttonFontSize,
          fontWeight: settings.buttonFontWeight,
        },
        [`& ${kit.selectArrow}, & ${kit.selectPlaceholder}`]: { color: selectColor },
      },
      "& .leaflet-map .leaflet-map_shape": {
        "&.m-point": { color: shapeColor },
        "&.m-rectangle": { fill: shapeColor, stroke: shapeColor },
      },
      "& .global-search_preview": { backgroundColor: darken(0.12, ground) },
      "& .map-search-results .map-search-results-item": {
        padding: "8px 15px",
        borderWidth: 0,
        borderBottomWidth: borderWidth,
        borderStyle,
        borderColor: darken(0.07, ground),
        color: smartColor(parts),
        fontFamily,
        "&:hover, &.m-active": { color: smartColor(parts, "buttonBackgroundColor") },
      },
      "& .leaflet-map_popup-heading, & .leaflet-map_popup-links": { fontFamily },
    },
    container: { extend: flexList.container, display: "flex", flexFlow: "column" },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(fullMap);
