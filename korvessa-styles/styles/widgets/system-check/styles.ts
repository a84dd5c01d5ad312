/*
 * Builds the sheet of the system check: a box with a heading, a button that starts the checks, and
 * a table of checks and results. The shared look of heading, table, button and empty state can be
 * handed in through `parts`; what is not handed in is built from the same context.
 */
import { backgroundOf, boxOf, contentBoxOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { linkColor, ownTextOf } from "korvessa-styles/styles/look";
import standardButton from "korvessa-styles/styles/shared/button";
import { dataTableStyles } from "korvessa-styles/styles/shared/data-table";
import { emptyState as standardEmptyState } from "korvessa-styles/styles/shared/empty-state";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";

/**
 * Ready-made shared pieces. Each is optional, and one that is given keeps its standard counterpart
 * from being built.
 */
type Sheets = {
  heading: Rule;
  dataTable: Rule;
  button: SheetWith<"button">;
  emptyState: SheetWith<"emptyState">;
};

/** Whether the browser and the device are fit for the event, and what helps where they are not. */
function systemCheck(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const { settings } = parts;
  // The order of the spreads decides who wins. The empty state comes first, so this widget's own
  // section and container replace any of the same name in it. The heading comes last within the
  // container, so its rules win over the box, the position and the alignment there.
  return {
    "@global": { ".group-layout": {} },
    ...(parts.emptyState ?? standardEmptyState(context)),
    section: { ...backgroundOf(settings), ...boxOf(settings), ...ownTextOf(context) },
    container: {
      ...contentBoxOf(settings),
      ...heightsOf(settings),
      position: "relative",
      textAlign: "left",
      ...(parts.heading ?? standardHeading(context)),
    },
    runChecksButton: { extend: (parts.button ?? standardButton(context)).button, marginLeft: "auto" },
    systemCheckTable: {
      extend: parts.dataTable ?? dataTableStyles(context),
      marginTop: 15,
      "& .check": { width: "50%" },
      "& .checkTitle": { fontWeight: "bold" },
      "& .checkHelp": { marginLeft: 28 },
      "& .result": { width: "50%", textAlign: "right" },
      "& .icon": { marginRight: 10, fontSize: 18, verticalAlign: "text-bottom" },
      "& a": { color: linkColor(context), textDecoration: "underline" },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(systemCheck);
