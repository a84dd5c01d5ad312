import {
  backgroundOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
  fontFor,
  fontOf,
  heightsOf,
} from "korvessa-styles/styles/building-blocks";
import standardButton from "korvessa-styles/styles/shared/button";
import standardLabel from "korvessa-styles/styles/shared/label";
import standardLink from "korvessa-styles/styles/shared/link";
import { requestInfo } from "korvessa-styles/styles/shared/request-info";
import { child } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import {
  PAGE_HEADER_LAYOUTS as LAYOUTS,
  PAGE_HEADER_SIZES as SIZES,
} from "korvessa-utilities/constants/widgets";

type Sheets = { button: SheetWith<"button">; link: SheetWith<"link"> };

/** Beside its title, the page of a person or a campaign says more of them. */
const subject = (context: StyleContext, isNarrow: boolean): SheetDefinition => ({
  // Beside a name with many lines below it, the picture stays with the name.
  aside: { flex: "none", alignSelf: "flex-start" },
  image: {
    display: "block",
    width: isNarrow ? 72 : 120,
    height: isNarrow ? 72 : 120,
    borderRadius: context.settings.portraitShape,
    objectFit: "cover",
    "&.m-logo": { borderRadius: "var(--radius-large)", objectFit: "contain" },
    "&.initials": { display: "grid", fontSize: isNarrow ? 24 : 40 },
  },
  main: { flex: "1 1 240px", minWidth: 0 },
  back: { display: "inline-block", marginBottom: "var(--space-2)" },
  meta: {
    ...fontFor("subheading", context.userSettings),
    color: context.userSettings.subheadingFontColor,
    marginTop: "var(--space-1)",
    "& p": { margin: 0 },
    "& .meta_icon": { marginRight: "0.5em" },
  },
  labels: { display: "flex", flexWrap: "wrap", gap: "var(--space-2)", marginTop: "var(--space-3)" },
  ...standardLabel(context),
  buttons: { display: "flex", flexWrap: "wrap", gap: "var(--space-2)" },
});

/** A page's title, with the way back above it. */
function pageHeader(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const { settings } = parts;
  const { headingFontColor, headingFontSize } = settings;
  const titleSize = (factor: number) => child(".title", { fontSize: calc(`${headingFontSize} * ${factor}`) });
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...columnSidesOf(parts),
      // On wide screens the titles of all pages stand in one line.
      paddingTop: parts.userSettings.paddingTop ?? (parts.isMobile ? settings.paddingTop : "var(--space-5)"),
      marginBottom: parts.userSettings.marginBottom ?? "var(--space-5)",
      ...fontOf(settings),
      // Its margin is room enough, as long as no ground of its own sets it apart.
      paddingBottom:
        parts.userSettings.paddingBottom ?? (parts.userSettings.backgroundColor ? settings.paddingBottom : 0),
      color: smartColor(parts),
      [`&.${LAYOUTS.LEFT}`]: { textAlign: parts.userSettings.alignment ?? "left" },
      [`&.${LAYOUTS.CENTER}`]: { textAlign: "center" },
      [`&.${LAYOUTS.RIGHT}`]: { textAlign: "right" },
      [`&.${SIZES.SMALL}`]: titleSize(0.75),
      [`&.${SIZES.LARGE}`]: titleSize(1.25),
      // An organisation may have a banner above it, which comes with the name: the way back would jump.
      ".page-system-organization-details &:not(:has([data-m=main]))": {
        animation: "arrive 2.5s",
        visibility: "var(--later, visible)",
      },
    },
    container: {
      ...contentBoxOf(settings),
      ...heightsOf(settings),
      boxSizing: "border-box",
      position: "relative",
      "&:has(> [data-m=main])": {
        display: "flex",
        flexWrap: "wrap",
        alignItems: "center",
        gap: "var(--space-4) var(--space-5)",
        textAlign: "left",
      },
    },
    title: {
      ...fontFor("heading", settings),
      margin: 0,
      color: smartColor(parts, "headingFontColor", { colorThemeSetting: headingFontColor }),
      overflowWrap: "break-word",
    },
    backLink: {
      extend: (parts.link ?? standardLink(context)).link,
      display: "inline-block",
      marginBottom: 8,
      textDecoration: "none",
      "& i": { marginRight: 8 },
    },
    backButton: {
      extend: (parts.button ?? standardButton(context)).button,
      // A line of its own above the title, which begins where it does on all pages, wherever the title stands.
      display: "flex",
      width: "fit-content",
      margin: "0 calc(100% - 120px) calc(-1 * var(--space-2)) 0",
      "&.m-tertiary.m-small": { paddingLeft: 0 },
      // On phones the bar at the top leads back.
      "body:has(.mobile-header) &": { display: "none" },
    },
    ...standardButton(context),
    ...requestInfo(context),
    ...subject(context, context.isMobile),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(pageHeader);
