/*
 * Provides the box that the other groups extend, as a function and as finished sheets. The section
 * carries background, frame, size, font and colour; the container inside it only limits and
 * centres the content. Callers pick section and container by name, so renaming either breaks them.
 * Within the section later entries win: height auto and the computed text colour must stay below
 * the shared pieces that are spread in.
 */
import { backgroundOf, boxOf, contentBoxOf, fontOf, frameOf } from "korvessa-styles/styles/building-blocks";
import { clearfix, maxWidth } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";

/** A box around other widgets. All other kinds of groups build on it. */
export const group = (context: StyleContext): SheetWith<"@global" | "section" | "container"> => ({
  "@global": {
    ".group-layout": maxWidth(variables.mediaSizes.tablet, {
      "&.page-system-account-settings": {
        "& .group-middle-right, & .widget-text-heading": { display: "none" },
      },
    }),
  },
  section: {
    ...clearfix(),
    ...backgroundOf(context.settings),
    ...frameOf(context),
    ...boxOf(context.settings),
    ...fontOf(context.settings),
    height: "auto",
    minHeight: context.settings.minHeight,
    maxHeight: context.settings.maxHeight,
    backgroundPosition: "center",
    color: smartColor(context),
    fontWeight: context.theme.fontWeight,
    textAlign: context.settings.alignment,
  },
  container: { ...contentBoxOf(context.settings), margin: "0 auto" },
});

/**
 * On tablet widths and below, the global rule hides some parts of the account settings page only.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(group);
