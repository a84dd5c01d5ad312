import {
  backgroundOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
  fontOf,
} from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import { extendStyles, maxLayoutWidth } from "korvessa-styles/styles/mixins";
import { detailsTagContainer } from "korvessa-styles/styles/shared/attribute";
import { cards } from "korvessa-styles/styles/shared/cards";
import { meetingsGallery } from "korvessa-styles/styles/shared/meetings-gallery";
import {
  messagesListContainer,
  messagesListGeneral,
  messagesListGlobal,
  messagesListSection,
} from "korvessa-styles/styles/shared/messages-list";
import { peopleGalleryContainer, peopleGalleryGeneral } from "korvessa-styles/styles/shared/people-gallery";
import { peopleInText, personListGlobalStyles } from "korvessa-styles/styles/shared/person-list";
import { recordFrame, recordParts } from "korvessa-styles/styles/shared/record-page";
import { surveyContainer, surveyDetailPage, surveyGlobal } from "korvessa-styles/styles/shared/survey";
import tabs from "korvessa-styles/styles/shared/tabs";
import { timerStyles } from "korvessa-styles/styles/shared/timer";
import { truncateTextStyles } from "korvessa-styles/styles/shared/truncate-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, localSettings, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";
import { meetingCards } from "korvessa-styles/styles/widgets/meetings-gallery/styles";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

const GAP = "15px";

/** What follows something stands apart from it. The last of all leaves no gap above what the page has next. */
const below: Rule = { "&:not(:first-child)": { marginTop: 30 } };

/** The page's title says already who it is, and shows the logo. */
const underTitle = (rules: Rule): Rule => ({ ".group-layout:has(.widget-page-header) &": rules });

/** The times at which the staff takes calls, and who of them is there. */
const talkNow = (context: StyleContext): Rule => ({
  "& .timer-header": { margin: `0 0 ${GAP}`, fontSize: context.settings.subheadingFontSize },
  "& .timer-row": { display: "flex", flexWrap: "wrap", alignItems: "center", gap: 30 },
  "& .talk-now__explanation": { marginTop: GAP, opacity: 0.8 },
  "& .talk-now-session-list": { margin: 0, padding: 0, listStyle: "none" },
  "& .talk-now-session-list-item": {
    padding: "3px 0",
    "&.ended": { opacity: 0.5, textDecoration: "line-through" },
    "&.highlighted": { fontWeight: "600" },
  },
  "& .talk-now__call": { display: "flex", flexWrap: "wrap", alignItems: "center", gap: "5px 10px" },
  "& .talk-now__reason": { opacity: 0.8 },
  "& .staff-row": { display: "grid", gap: GAP, marginTop: GAP },
  // Beside each of them stands a button, whatever they call themselves.
  "& [data-m=person]": {
    "--photo": "50px",
    flex: "1 1 130px",
    width: "auto",
    minHeight: 0,
    margin: 0,
    padding: 0,
  },
  "& .staff-column": {
    display: "flex",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "space-between",
    gap: "5px 10px",
    // Why somebody cannot be called leaves them their place on a phone.
    "& .talk-now__call": {
      flexDirection: "column",
      alignItems: "flex-end",
      maxWidth: 110,
      textAlign: "right",
    },
  },
  "& .toggle-length": {
    display: "inline-block",
    marginTop: GAP,
    color: linkColor(context),
    cursor: "pointer",
  },
});

/** The page of an organisation: who it is, whom one can talk to there, and what it shows. */
export function organizationDetail(context: StyleContext): SheetDefinition {
  const { settings } = context;
  const ground = backgroundUnder(context);
  const fontSmartColor = smartColor(context);
  const greyContrastBackground = ground && setOff(ground, 0.07, 0.05);
  const sectionBorderStyles = {
    border: `1px solid ${rgba(fontSmartColor, 0.15)}`,
    borderRadius: settings.borderRadius,
  };
  const { "@global": aroundCards, ...card } = cards(context);
  const general = { ...recordParts(context), ...messagesListGeneral(context) };
  return {
    "@global": [
      messagesListGlobal(context),
      surveyGlobal(context),
      { ".group-layout": personListGlobalStyles() },
    ].reduce<Rule>(extendStyles, aroundCards),
    section: {
      extend: messagesListSection(context),
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...columnSidesOf(context),
      ...fontOf(settings),
      boxSizing: "border-box",
      color: fontSmartColor,
      // The list of files is a section too, and begins where the tabs do.
      "& &:not(.m-bordered)": { padding: 0 },
      // Boxes on the page are sections too; their own frame takes the place of the widget's.
      "&.m-bordered": {
        ...sectionBorderStyles,
        width: "auto",
        margin: `0 0 ${GAP}`,
        padding: "20px",
      },
      "&.meetUsLive .help-text": { margin: "0 0 var(--space-3)" },
      "&.talk-now": {
        ...talkNow(context),
        ...timerStyles({ greyContrastBackground, fontSmartColor }),
      },
    },
    container: {
      extend: [
        card,
        tabs(context),
        detailsTagContainer(context),
        messagesListContainer(context),
        surveyContainer(context),
        surveyDetailPage(context),
        truncateTextStyles(context),
        peopleGalleryContainer(),
      ],
      ...contentBoxOf(settings),
      position: "relative",
      textAlign: localSettings(context, "alignment") ?? "left",
      "& .surveys": below,
    },
    ...peopleGalleryGeneral(context),
    ...general,
    ...recordFrame(context),
    aside: { extend: recordFrame(context).aside, display: "grid", alignContent: "start", gap: 20 },
    ...meetingCards(context),
    // The parts of the message board need no rules of their own here. It is as high as its posts.
    chat: {},
    body: {},
    item: {},
    picture: {
      display: "block",
      maxWidth: "100%",
      maxHeight: 160,
      marginBottom: GAP,
      objectFit: "contain",
      ...maxLayoutWidth(variables.mediaSizes.mobile, { maxHeight: 100 }),
      ...underTitle({ display: "none" }),
    },
    meta: {
      ...recordFrame(context).meta,
      ...underTitle({ "& strong, & br, &:not(:has(i))": { display: "none" } }),
    },
    description: { overflowWrap: "break-word" },
    film: below,
    // Each attribute is a section with a frame like the widget's own; here they stand close together.
    attributesGroup: {
      display: "grid",
      // Wide tables and lines scroll by themselves.
      gridTemplateColumns: "minmax(0, 1fr)",
      gap: GAP,
      ...below,
      "&:empty": { display: "none" },
      "& > section, & > section > div": { width: "auto", margin: 0, padding: 0 },
    },
    staff: peopleInText(),
    meetings: {
      extend: meetingsGallery(context, {
        gap: GAP,
        button: { button: general.button },
        settings,
        fontSmartColor,
        sectionBorderStyles,
      }),
      ...below,
      // Speakers on a card are no gallery.
      "& .flexcard .flexcard_people [data-m=person]": { padding: 0 },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(organizationDetail);
