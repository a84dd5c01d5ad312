/*
 * Puts together the sheet of widgets that show attributes, in layers that can also be used singly:
 * the values alone, the values with their headings, or the whole sheet with section and container.
 * One context passes down through all of them to the shared heading, link, button and label rules.
 * Titles get the small text look only while neither the user's settings nor the inherited ones
 * hold a subheadingFontSize; otherwise the title rule is empty and the look from heading stands.
 * For a boolean in one line the margin is set after the title is spread, so it is 0 in both cases.
 */
import { backgroundOf, borderOf, boxOf, contentBoxOf, fontOf } from "korvessa-styles/styles/building-blocks";
import kit from "korvessa-styles/styles/kit";
import button from "korvessa-styles/styles/shared/button";
import heading from "korvessa-styles/styles/shared/heading";
import label from "korvessa-styles/styles/shared/label";
import link from "korvessa-styles/styles/shared/link";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { defaultSettings } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** The defaults of widgets that show what a community has added to its records. */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width(),
  ...padding("15px"),
  ...margin("0"),
  alignment: "left",
}));

/** The title of a value is no heading of the page: it is as large as a text, unless somebody has set it. */
const title = ({ userSettings, userInheritedSettings }: StyleContext): Rule =>
  userSettings.subheadingFontSize || userInheritedSettings.subheadingFontSize
    ? {}
    : {
        fontFamily: "inherit",
        fontSize: "var(--text-m)",
        fontWeight: "600",
        textTransform: "none",
        margin: "0 0 var(--space-1)",
      };

/** What attributes hold, inside the element that has this rule. */
export const attributeValues = (context: StyleContext): Rule => ({
  "& .widget-attribute_html p:last-child": { marginBottom: 0 },
  [`& .widget-attribute_number ${kit.rate}`]: { fontSize: 20, color: "var(--accent)" },
  "& .widget-attribute_labels .list": {
    display: "flex",
    flexWrap: "wrap",
    gap: 8,
    margin: 0,
    padding: 0,
    listStyle: "none",
  },
  "& .widget-attribute_labels .label": {
    display: "inline-block",
    margin: 0,
    padding: "3px var(--space-3)",
    border: "1px solid var(--line-strong)",
    borderRadius: "100px",
    fontSize: "var(--text-s)",
    textDecoration: "none",
  },
  "& .widget-attribute_links": {
    "& ul": { margin: 0, padding: 0, listStyle: "none" },
    "& a:not(.button)": { extend: link(context).link, overflowWrap: "anywhere" },
    "& a.button": { extend: button(context).button },
    "& li:has(> .button) + li": { marginTop: "var(--space-2)" },
  },
});

/** Attributes inside the element that has this rule. */
export const detailsTagContainer = (context: StyleContext): Rule => ({
  extend: heading(context),
  "& h4": title(context),
  "& .widget-attribute_boolean.inline": {
    display: "flex",
    alignItems: "baseline",
    gap: "var(--space-2)",
    "& h4": { ...title(context), margin: 0 },
  },
  ...attributeValues(context),
});

/**
 * The parts that stand beside section and container, for a sheet that lays those two out itself.
 * detailsTags spreads them last, so a part added here under the name section or container would
 * replace the one built there. Its border, unlike background, box and font, is taken from
 * userSettings, so a border found only in the merged settings is not handed to borderOf.
 */
export const detailsTagsGeneral = (context: StyleContext): SheetWith<"label" | "rte"> => ({
  ...label(context),
  rte: rteTextStyles(context),
});

/** The whole sheet of such a widget. */
export const detailsTags = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {
    ...backgroundOf(context.settings),
    ...borderOf(context.userSettings),
    ...boxOf(context.settings),
    ...fontOf(context.settings),
    color: smartColor(context),
    textAlign: context.settings.alignment,
  },
  container: { extend: detailsTagContainer(context), ...contentBoxOf(context.settings) },
  ...detailsTagsGeneral(context),
});
