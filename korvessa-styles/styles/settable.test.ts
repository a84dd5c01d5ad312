/*
 * Checks for each exported widget sheet, apart from the types set aside below, that a setting
 * which changes its output survives the cleaning of the widget's schema. The sample values go
 * through clean, what remains counts as stored, and each setting that fell out is then put back
 * alone to see whether the sheet differs.
 */
import * as styleSettings from "korvessa-schema/models/style-settings";
import styleAttributes from "korvessa-schema/types/style-attributes";
import { sheetOf } from "korvessa-styles/styles/testing";
import * as widgets from "korvessa-styles/styles/widgets";
import { isFields } from "korvessa-platform/ejson";
import { expect, test } from "vitest";

/** Some look mostly like what stands around them, and have few settings of their own. */
const FOLLOWING_THEIR_SURROUNDINGS = new Set([
  "EmbedVideoWidget",
  "HtmlColumnsWidget",
  "ImageWidget",
  "MobileHeaderWidget",
  "NotificationsWidget",
  "OrganizationsGalleryWidget",
  "PageLayoutWidget",
  "PageLayoutDoubleFooterWidget",
  "PageLayoutStickyFooterWidget",
  "TableWidget",
  "TextHeadingWidget",
  "UpcomingMeetingsWidget",
]);

/**
 * The first pattern that matches decides. Without the i flag case counts, so a plain "color" does
 * not match /Color$/ and falls through to "37px".
 */
const VALUES: readonly (readonly [RegExp, string])[] = [
  [/Color$/, "#123456"],
  [/Image$/, "https://files.example/waves.png"],
  [/FontFamily$/i, "Oswald, sans-serif"],
  [/FontWeight$/i, "800"],
  [/LineHeight$/i, "3.3"],
  [/BorderStyle$/i, "dashed"],
  [/^alignment$/, "right"],
  [/^backgroundRepeat$/, "repeat-x"],
  [/^backgroundSize$/, "contain"],
];
const everything = Object.fromEntries(
  Object.keys(styleAttributes.definition).map((name) => [
    name,
    VALUES.find(([names]) => names.test(name))?.[1] ?? "37px",
  ]),
);

test.each(Object.entries(widgets).filter(([type]) => !FOLLOWING_THEIR_SURROUNDINGS.has(type)))(
  "all that the sheet of %s reads can be stored",
  (type, widget) => {
    const schema = Object.entries(styleSettings).find(([name]) => name === type)?.[1];
    const { styles } = schema?.clean({ type, styles: everything }) ?? {};
    const stored = Object.fromEntries(
      Object.entries(everything).filter(([name]) => isFields(styles) && name in styles),
    );
    const looks = (own: typeof everything) => JSON.stringify(sheetOf(widget, { own }));
    // Sheets are compared as JSON, which leaves out undefined values, so a setting that yields
    // only those counts as unread.
    const isDropped = ([name, value]: [string, string]) =>
      !(name in stored) && looks({ ...stored, [name]: value }) !== looks(stored);
    // Comparing with an empty list makes a failure print the names and values that were lost.
    expect(Object.entries(everything).filter(isDropped)).toEqual([]);
  },
);
