import { backgroundOf, boxOf, contentBoxOf, fontFor, fontOf } from "korvessa-styles/styles/building-blocks";
import { detailsTagsGeneral } from "korvessa-styles/styles/shared/attribute";
import filesListStyles from "korvessa-styles/styles/shared/files-list";
import standardHeading from "korvessa-styles/styles/shared/heading";
import link from "korvessa-styles/styles/shared/link";
import person from "korvessa-styles/styles/shared/person";
import { surveyGeneral } from "korvessa-styles/styles/shared/survey";
import tabs from "korvessa-styles/styles/shared/tabs";
import type { Rule, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

// The pages about one meeting, organisation or person, and those on which somebody looks after one.

export const recordSection = (context: StyleContext): Rule => ({
  ...backgroundOf(context.settings),
  ...boxOf(context.settings),
  ...fontOf(context.settings),
  boxSizing: "border-box",
  color: smartColor(context),
});

export const recordContainer = (context: StyleContext): Rule => ({
  extend: [standardHeading(context), tabs(context)],
  ...contentBoxOf(context.settings),
  position: "relative",
  textAlign: context.settings.alignment,
});

type Part = "columns" | "main" | "aside" | "title" | "meta" | "buttons";

/** The frame of such a page. Its two columns stand below each other where there is no room for both. */
export const recordFrame = (context: StyleContext): SheetWith<Part> => ({
  columns: { display: "flex", flexWrap: "wrap", gap: 30 },
  main: { flex: "3 1 500px", minWidth: 0, maxWidth: "100%" },
  aside: { flex: "1 1 260px", minWidth: 0, maxWidth: "100%" },
  title: {
    ...fontFor("heading", context.settings),
    margin: "0 0 0.5em",
    color: smartColor(context, "headingFontColor", { colorThemeSetting: context.settings.headingFontColor }),
    overflowWrap: "break-word",
  },
  meta: { margin: "0 0 15px", "& i": { width: "1.5em", textAlign: "center" } },
  buttons: {
    display: "flex",
    flexWrap: "wrap",
    gap: 10,
    "&.isBackButtonMode": { justifyContent: "flex-end" },
  },
});

/** What belongs to a record: its files and polls, its tags, and people. */
export const recordParts = (context: StyleContext): SheetDefinition => ({
  ...filesListStyles(context),
  ...surveyGeneral(context),
  ...detailsTagsGeneral(context),
  ...link(context),
  ...person(context),
});
