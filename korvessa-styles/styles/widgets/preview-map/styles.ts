import { borderOf, boxOf, columnSidesOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { flexCenter } from "korvessa-styles/styles/mixins";
import heading from "korvessa-styles/styles/shared/heading";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** Where something is: the name of the place, and below it a map that leads to the large one. */
function previewMap(context: StyleContext): SheetDefinition {
  const { settings, userSettings, inheritedSettings } = context;
  const { headingFontColor, headingFontFamily } = settings;
  const { borderRadius, ...border } = borderOf(settings);
  // The widget's own colour is that of a missing map; the name stands on what lies around.
  const { backgroundColor } = inheritedSettings;
  const color = smartColor(context, "headingFontColor", { colorThemeSetting: headingFontColor });
  return {
    "@global": {},
    section: {
      ...boxOf(settings),
      ...columnSidesOf(context),
      position: "relative",
      textAlign: "left",
      ...heading({ ...context, settings: { ...settings, backgroundColor } }),
      "&.m-empty": {
        ...flexCenter(),
        ...heightsOf(settings),
        ...border,
        backgroundColor: settings.backgroundColor,
      },
      "& .map-placeholder": { opacity: 0.5, textAlign: "center", "&.m-active": { opacity: 1 } },
      "& .map-placeholder_icon": { color, fontSize: 32 },
      "& .map-placeholder_text": {
        display: "block",
        marginTop: 5,
        color,
        fontFamily: headingFontFamily,
        fontSize: 14,
        fontWeight: "600",
      },
    },
    wrapper: {
      ...border,
      borderRadius,
      position: "relative",
      "& .leaflet-map": heightsOf(settings),
      "& .leaflet-map_shape.m-point:after": { color: userSettings.secondaryBackgroundColor },
      // It lies over the map, so that a click anywhere follows it.
      "& .leaflet-map-static-mode": {
        ...heightsOf(settings),
        position: "absolute",
        zIndex: 2,
        display: "block",
        width: "100%",
      },
      "& .leaflet-map-static-mode + .leaflet-map": {
        zIndex: 1,
        "& .leaflet-control-container": { display: "none" },
      },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(previewMap);
