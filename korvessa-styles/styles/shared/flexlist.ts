/*
 * Builds the sheet for long grouped lists whose group names stay at the top while their rows
 * scroll by. The section takes fonts, box and colours from the context, the container just the
 * content box. Names of days and of hours spread one shared band, so a change there reaches both.
 */
import { backgroundOf, boxOf, contentBoxOf, fontFor, fontOf } from "korvessa-styles/styles/building-blocks";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";

/** Long lists in groups: what several list widgets have in common. */
export function flexListStyles(context: StyleContext): SheetWith<"section" | "container"> {
  const { settings, userSettings } = context;
  const ground = backgroundUnder(context);
  // Both kinds of band stick at the same top, so stacking decides which one is seen: 101 for the
  // hour, 101 + 1 = 102 for the day. Without a ground no shade is worked out.
  const band = {
    position: "sticky",
    top: 0,
    zIndex: 101,
    padding: "8px var(--edge)",
    backgroundColor: ground && setOff(ground, 0.05, 0.08),
    fontWeight: "600",
  };
  return {
    section: {
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...fontOf(settings),
      color: smartColor(context),
      "& .flexlist_title": {
        ...fontFor("heading", userSettings),
        color: smartColor(context, "headingFontColor", { colorThemeSetting: settings.headingFontColor }),
      },
      // The last hour of a day goes out of view below its name.
      "& .flex-title, & .dayband": {
        ...band,
        zIndex: band.zIndex + 1,
        fontSize: calc(`${settings.fontSize} + 2`),
      },
      "& .flex-heading, & .timeband": band,
    },
    container: { ...contentBoxOf(settings), position: "relative", textAlign: "left" },
  };
}
