import { child, maxWidth } from "korvessa-styles/styles/mixins";
import type { Rule, SheetWith, StyleValues } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

const { mobile, tabletX } = variables.mediaSizes;

type Given = Readonly<{
  /** The length that stands free between cards. */
  gap: string;
  button: SheetWith<"button">;
  settings: StyleValues;
  fontSmartColor: string;
  /** The border of the section in which the cards stand. */
  sectionBorderStyles: Rule;
}>;

const cards = (rules: Rule): Rule => ({ "& .nested-meetings-card-container .flex-item": rules });

/** Three cards in a row. All rules reach a card by its place, else a rule for every third would outdo the narrower ones. */
const rows = (gap: string): Rule => ({
  "& .nested-meetings-card-container": { display: "flex", flexWrap: "wrap" },
  ...cards({
    boxSizing: "border-box",
    "&:nth-child(n)": { width: "calc(33.333% - 15px)", marginRight: 15 },
    "&:nth-child(3n)": { width: "33.333%", marginRight: 0 },
    "& .flexcard.m-meeting": { height: "100%" },
  }),
  ...maxWidth(
    tabletX,
    cards({
      "&:nth-child(n)": { width: `calc(50% - ${gap})`, marginRight: gap },
      "&:nth-child(2n)": { width: "50%", marginRight: 0 },
    }),
  ),
  ...maxWidth(mobile, cards({ "&:nth-child(n)": { width: "100%", marginRight: 0 } })),
});

/** The marks of a card's track, type and role as coloured bands at its edge. */
const bands: Rule = {
  "& .flexcard_track, & .flexcard_type, & .flexcard_role": {
    position: "absolute",
    top: 0,
    bottom: 0,
    left: 0,
    display: "flex",
    width: 10,
    overflow: "hidden",
    "& > *": { width: 5, height: "100%", padding: 0, border: "none", borderRadius: 0, fontSize: 0 },
  },
};

/** The meetings of an organisation inside its page. */
export const meetingsGallery = (
  _context: unknown,
  { gap, button, settings, fontSmartColor, sectionBorderStyles }: Given,
): Rule => ({
  ...child(".header", {}),
  ...child(".headerCta", {
    extend: button.button,
    flex: "none",
    marginLeft: 10,
    "&:first-child": { marginLeft: 0 },
  }),
  "& .widget-meeting-details": { width: "100%" },
  "& .nested-meetings-title": {
    marginBottom: gap,
    color: fontSmartColor,
    fontSize: 15,
    fontWeight: "bold",
  },
  "&.full-width": rows(gap),
  "&:not(.full-width)": child(".list", { display: "flex", flexDirection: "column" }),
  "&.custom-meeting-card": {
    "& .flex-item": { display: "list-item", marginBottom: gap, listStyle: "none" },
    "& .flexcard": {
      ...sectionBorderStyles,
      ...bands,
      borderTopLeftRadius: 0,
      borderBottomLeftRadius: 0,
      boxShadow: "none",
      backgroundColor: "transparent",
    },
    "& .flexcard_title": { color: fontSmartColor, fontFamily: settings.fontFamily, fontSize: 15 },
    "& .flexcard_labels": { display: "none" },
  },
});
