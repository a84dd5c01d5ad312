import { child, extendStyles } from "korvessa-styles/styles/mixins";
import cards from "korvessa-styles/styles/shared/cards";
import {
  messagesListContainer,
  messagesListGlobal,
  messagesListSection,
} from "korvessa-styles/styles/shared/messages-list";
import { personListStyles } from "korvessa-styles/styles/shared/person-list";
import {
  insetOnPhones,
  recordContainer,
  recordFrame,
  recordParts,
  recordSection,
} from "korvessa-styles/styles/shared/record-page";
import rteTextStyles from "korvessa-styles/styles/shared/rte-text";
import { surveyContainer, surveyGlobal } from "korvessa-styles/styles/shared/survey";
import timerStyles from "korvessa-styles/styles/shared/timer";
import { aspectRatio, videoPicker } from "korvessa-styles/styles/shared/video";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";
import { meetingCards } from "korvessa-styles/styles/widgets/meetings-gallery/styles";

/** The page of a meeting: what it is about, who speaks, and its video while there is one. */
function meetingDetails(context: StyleContext): SheetDefinition {
  const ground = backgroundUnder(context);
  const { "@global": aroundCards, ...card } = cards(context);
  const { list: people, item: somebody } = personListStyles();
  return {
    "@global": extendStyles(extendStyles(aroundCards, messagesListGlobal(context)), surveyGlobal(context)),
    section: {
      extend: [recordSection(context), messagesListSection(context)],
      // The player takes all the room that there is.
      "&.m-theatre-mode": {
        paddingRight: 0,
        paddingLeft: 0,
        ...child(".container", { width: "100%", maxWidth: "none" }),
      },
    },
    container: {
      extend: [
        recordContainer(context),
        card,
        messagesListContainer(context),
        surveyContainer(context),
        videoPicker(context),
        timerStyles({
          greyContrastBackground: ground && setOff(ground, 0.07, 0.05),
          fontSmartColor: smartColor(context),
        }),
      ],
      ...insetOnPhones(context, [
        "title",
        "meta",
        "buttons",
        "aside",
        "meetingBodyText",
        "speakers",
        "attributesGroup",
      ]),
      "& .webinar-status-meeting-card": { marginTop: 20, textAlign: "left" },
      "& .webinar-status-meeting-card-label": { marginBottom: 8, fontWeight: "600" },
    },
    ...recordFrame(context),
    ...recordParts(context),
    ...meetingCards(context),
    aspectRatio,
    meetingBodyText: {
      extend: rteTextStyles(context),
      margin: "15px 0",
      "&.video-mode": { marginTop: 30 },
    },
    item: {},
    speakers: { margin: "20px 0", ...child(".list", people), ...child(".item", somebody) },
    zemloOrganizations: {
      margin: "20px 0",
      "& .organization-list": {
        display: "flex",
        flexWrap: "wrap",
        gap: 15,
        margin: "8px 0 0",
        padding: 0,
        listStyle: "none",
      },
      "& img": { display: "block", maxWidth: 160, maxHeight: 80, objectFit: "contain" },
    },
    attributeMeetingTags: { display: "flex", flexWrap: "wrap", gap: 8, margin: "15px 0" },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(meetingDetails);
