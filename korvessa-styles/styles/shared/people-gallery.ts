/*
 * Lays people out in rows of equal shares. One function gives the parts of the gallery itself,
 * with the share set by its class; the other belongs on the element around it and overrides that
 * share at narrow widths. A gallery of four in a row goes from 25% to three, two and finally one
 * per row.
 */
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import standardPerson from "korvessa-styles/styles/shared/person";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

const { mobileS, mobile, tablet } = variables.mediaSizes;

/**
 * The first argument is joined to "&" without a space, so it narrows the gallery itself and not
 * something inside it. The calls exclude galleries that already have few people in a row.
 */
const itemWidths = (galleries: string, flexBasis: string, further: Rule = {}): Rule =>
  child(".gallery", { [`&${galleries}`]: { ...child(".galleryItem", { flexBasis }), ...further } });

/** For the element around a gallery: the narrower it is, the fewer people stand in a row. */
export const peopleGalleryContainer = (): Rule => ({
  ...maxWidth(tablet, itemWidths(":not(.m-per-row-1, .m-per-row-2)", "33.333%")),
  ...maxWidth(mobile, itemWidths(":not(.m-per-row-1)", "50%")),
  ...maxWidth(mobileS, itemWidths(":not(.m-per-row-1)", "100%", child(".person", { padding: "0 0 20px" }))),
  ...child(".person", {
    padding: "0 15px 30px 0",
    color: "inherit",
    "&.m-small, &.m-xsmall": { padding: "0 10px 20px 0" },
  }),
});

type Sheets = { person: SheetDefinition; button: SheetWith<"button"> };

/** The parts of a gallery of people. */
export function peopleGalleryGeneral(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  // Items neither grow nor shrink, so the basis is their width. Three times 33.333% stays just
  // below 100%; rounded up, the third would wrap.
  const perRow = (flexBasis: string): Rule => child(".galleryItem", { flexBasis });
  return {
    gallery: {
      display: "flex",
      flexWrap: "wrap",
      margin: 0,
      padding: 0,
      listStyle: "none",
      "&.m-center": { justifyContent: "center" },
      "&.m-per-row-1": perRow("100%"),
      "&.m-per-row-2": perRow("50%"),
      "&.m-per-row-3": perRow("33.333%"),
      "&.m-per-row-4": perRow("25%"),
    },
    galleryItem: {
      boxSizing: "border-box",
      flexGrow: 0,
      flexShrink: 0,
      minWidth: 0,
      textAlign: parts.settings.alignment,
      cursor: "pointer",
    },
    viewMore: { extend: (parts.button ?? standardButton(context)).button },
    ...(parts.person ?? standardPerson(context)),
  };
}
