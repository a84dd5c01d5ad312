import { backgroundOf, boxOf, contentBoxOf, fontFor, fontOf } from "korvessa-styles/styles/building-blocks";
import { child } from "korvessa-styles/styles/mixins";
import { detailsTagsGeneral } from "korvessa-styles/styles/shared/attribute";
import { filesListStyles } from "korvessa-styles/styles/shared/files-list";
import standardHeading from "korvessa-styles/styles/shared/heading";
import link from "korvessa-styles/styles/shared/link";
import notes from "korvessa-styles/styles/shared/notes";
import person from "korvessa-styles/styles/shared/person";
import { surveyGeneral } from "korvessa-styles/styles/shared/survey";
import tabs from "korvessa-styles/styles/shared/tabs";
import type { Rule, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { localSettings, smartColor } from "korvessa-styles/styles/utils/helpers";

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
  // What a community centres are its banners and headings, not long texts.
  textAlign: localSettings(context, "alignment") ?? "left",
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
    marginBottom: 20,
    "&.isBackButtonMode": { justifyContent: "flex-end" },
  },
});

/** On phones players reach from edge to edge, and texts do not: these parts keep away from the edges. */
export const insetOnPhones = ({ isMobile }: Pick<StyleContext, "isMobile">, parts: readonly string[]): Rule =>
  Object.fromEntries(
    parts.flatMap((part) =>
      isMobile ? Object.entries(child(`.${part}`, { paddingRight: 15, paddingLeft: 15 })) : [],
    ),
  );

/** Several videos, one beside the other; its arrows stand above it. */
const videoCarousel: Rule = {
  padding: "var(--space-6) 0 var(--space-5)",
  // With the element's name the rules outweigh the kit's own.
  "& button.slick-arrow": {
    top: 0,
    width: "auto",
    height: "auto",
    color: "var(--ink)",
    lineHeight: "var(--space-5)",
    opacity: 1,
    transform: "none",
  },
  "& button.slick-arrow:after, & button.slick-arrow:before": { content: "none" },
  "& button.slick-arrow.slick-disabled": { opacity: 0.45, pointerEvents: "none" },
  "& .slick-prev": { left: 0 },
  "& .slick-next": { right: 0 },
  "& .arrow-text": { margin: "0 var(--space-2)" },
  "& ul.slick-dots li": {
    "& button, &.slick-active button, &.slick-active:after": { background: "var(--ink)" },
  },
};

/** What belongs to a record: its files and polls, its tags, notes, and people. */
export const recordParts = (context: StyleContext): SheetDefinition => ({
  ...notes(context),
  videoCarousel,
  ...filesListStyles(context),
  ...surveyGeneral(context),
  ...detailsTagsGeneral(context),
  ...link(context),
  ...person(context),
});
