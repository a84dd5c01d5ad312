/*
 * Builds the sheet of a gallery of meeting cards, and lends its inner part to other widgets.
 * meetingsGallery lays section, container, heading and person rules around what meetingCards
 * returns. Both take ready-made shared sheets from "parts" and build from the context what is
 * missing there; when no parts are given, the context itself stands in for them.
 */
import { marginOf, paddingOf } from "korvessa-styles/styles/building-blocks";
import { ownTextOf } from "korvessa-styles/styles/look";
import { buttonReset, child, extendStyles, maxWidth } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { cards } from "korvessa-styles/styles/shared/cards";
import { defaultInput } from "korvessa-styles/styles/shared/forms";
import standardHeading from "korvessa-styles/styles/shared/heading";
import standardPerson from "korvessa-styles/styles/shared/person";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { backgroundUnder, setOff } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";

/**
 * Shared sheets that a caller can hand over ready-made. Each is used through "??", so one that is
 * left out is built by its standard function instead.
 */
type Sheets = {
  person: SheetDefinition;
  card: Rule & Readonly<{ "@global": Rule }>;
  heading: Rule;
  button: SheetWith<"button">;
  defaultInputStyles: Rule;
};

/** The cards of a gallery of meetings, and what stands above them. Other widgets show such galleries inside. */
export function meetingCards(
  context: StyleContext,
  parts: Parts<Sheets> = context,
): SheetWith<"list" | "header" | "headerCta" | "search" | "embeddedFile"> {
  // There may be no ground colour. The "ground &&" checks below then skip setOff, and neither the
  // card's border nor the search field's background is derived.
  const ground = backgroundUnder(parts);
  const { "@global": _aroundCards, ...card } = parts.card ?? cards(context);
  // In embeddedFile the padding of 134% counts from the width and gives the box its height: 300px
  // wide makes 402px high, which the absolutely placed iframe fills. In the search field the left
  // padding of 2.5rem, 40px at a root size of 16px, keeps typed text clear of the button that
  // starts at 16px.
  return {
    list: {
      margin: 0,
      padding: 0,
      listStyle: "none",
      "& .meeting, & .flex-item": {
        extend: card,
        minHeight: "110px",
        marginBottom: "6px",
        "& .flexcard": {
          minHeight: "inherit",
          border: ground && `1px solid ${setOff(ground, 0.1)}`,
          boxShadow: "none",
        },
      },
    },
    header: { display: "flex", alignItems: "center", justifyContent: "flex-end", marginBottom: "10px" },
    headerCta: {
      extend: (parts.button ?? standardButton(context)).button,
      flex: "none",
      marginLeft: "10px",
      "&:first-child": { marginLeft: 0 },
    },
    search: {
      position: "relative",
      marginBottom: "25px",
      "& button": {
        ...buttonReset(),
        position: "absolute",
        top: "50%",
        left: "16px",
        transform: "translateY(-50%)",
        color: "inherit",
      },
      "& .searchInput": {
        extend: parts.defaultInputStyles ?? defaultInput(context),
        width: "100%",
        paddingLeft: "2.5rem",
        backgroundColor: ground && setOff(ground, 0.03),
      },
    },
    embeddedFile: {
      // A page of a document, upright.
      "& .container": {
        position: "relative",
        width: "100%",
        marginBottom: "15px",
        paddingBottom: "134%",
        "& iframe": { position: "absolute", inset: 0, width: "100%", height: "100%", border: "none" },
      },
    },
  };
}

/** The meetings of a speaker, an organisation or another meeting, as cards. */
function meetingsGallery(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  // Margins, paddings and background follow the parts, while the text colour and the standard
  // sheets follow the context.
  const { settings } = parts;
  const card = parts.card ?? cards(context);
  return {
    "@global": extendStyles(card["@global"], {
      ".group-layout": maxWidth(variables.mediaSizes.mobile, {
        "& .widget-meetings-gallery": {
          ...child(".container", { paddingTop: 0 }),
          "& .flex-item": { width: "100%", minHeight: "100px" },
        },
      }),
    }),
    section: {
      ...marginOf(settings),
      ...paddingOf(settings),
      width: "100%",
      backgroundColor: settings.backgroundColor,
      ...ownTextOf(context),
    },
    container: {
      position: "relative",
      width: "100%",
      margin: "0 auto",
      textAlign: "left",
      ...(parts.heading ?? standardHeading(context)),
    },
    heading: {},
    ...(parts.person ?? standardPerson(context)),
    ...meetingCards(context, { ...parts, card }),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(meetingsGallery);
