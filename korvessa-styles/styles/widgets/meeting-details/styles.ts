import { columnSidesOf } from "korvessa-styles/styles/building-blocks";
import { child, extendStyles } from "korvessa-styles/styles/mixins";
import { attributeValues } from "korvessa-styles/styles/shared/attribute";
import { cards } from "korvessa-styles/styles/shared/cards";
import {
  messagesListContainer,
  messagesListGlobal,
  messagesListSection,
} from "korvessa-styles/styles/shared/messages-list";
import { peopleInText } from "korvessa-styles/styles/shared/person-list";
import {
  recordContainer,
  recordFrame,
  recordParts,
  recordSection,
} from "korvessa-styles/styles/shared/record-page";
import label from "korvessa-styles/styles/shared/label";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { surveyContainer, surveyGlobal } from "korvessa-styles/styles/shared/survey";
import { timerStyles } from "korvessa-styles/styles/shared/timer";
import { aspectRatio, videoPicker } from "korvessa-styles/styles/shared/video";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";
import { meetingCards } from "korvessa-styles/styles/widgets/meetings-gallery/styles";

const WIDE = "@media (min-width: 901px)";
const NARROW = "@media (max-width: 900.98px)";

/** What stands below the polls is first seen with them, so that it does not jump: see "arrive" in the base sheet. */
const withPolls = { visibility: "var(--later, visible)" } as const;

/**
 * The frame: when and where stands beside the text, and above it where there is no room for both. What comes besides
 * follows below. The two columns are as long as what is in them.
 */
const frame: SheetDefinition = {
  session: {
    display: "grid",
    gridTemplateColumns: "minmax(0, 1fr)",
    gap: "var(--space-5)",
    alignItems: "start",
    animation: "arrive 2.5s",
    "&:has([data-m=side] :is(.is-coming, .loading))": {
      "& [data-m=extras]": withPolls,
      [NARROW]: { "& > [data-m=body], & > [data-m=chat]": withPolls },
    },
    [WIDE]: {
      gridTemplateColumns: "minmax(0, 2fr) minmax(280px, 1fr)",
      gridTemplateRows: "auto 1fr",
      gridTemplateAreas: '"body column" "chat column"',
      gap: "var(--space-5) var(--space-6)",
      "&.m-video": { gridTemplateAreas: '"stage stage" "body column"' },
      // Who watches together talks beside the picture.
      "&.m-video:has(> [data-m=chat] > *)": { gridTemplateAreas: '"stage chat" "body column"' },
      "&.m-video:has(> .m-threads > *)": {
        gridTemplateRows: "auto auto 1fr",
        gridTemplateAreas: '"stage stage" "body column" "chat column"',
      },
    },
  },
  column: {
    display: "contents",
    [WIDE]: {
      display: "grid",
      gridArea: "column",
      gridTemplateColumns: "minmax(0, 1fr)",
      gap: "var(--space-5)",
      minWidth: 0,
    },
  },
  // What is asked now stands before the description also on a phone.
  side: {
    display: "grid",
    gridTemplateColumns: "minmax(0, 1fr)",
    gap: "var(--space-5)",
    order: -1,
    minWidth: 0,
  },
  facts: {
    boxSizing: "border-box",
    minWidth: 0,
    width: "100%",
    padding: "var(--space-5)",
    border: "1px solid var(--line)",
    borderRadius: "var(--radius-large)",
    // Nothing is settled yet.
    "&:not(:has(.meta_line))": { display: "none" },
  },
  body: {
    display: "grid",
    gridTemplateColumns: "minmax(0, 1fr)",
    gap: "var(--space-6)",
    minWidth: 0,
    [WIDE]: { gridArea: "body" },
    // What is on now has its way in before all else, also before the polls.
    [NARROW]: { "&:has(> :is(.m-now, .m-closing))": { display: "contents" } },
    // The discussions have a part of this name too.
    "&.threads": { display: "block" },
  },
  extras: {
    display: "grid",
    gridTemplateColumns: "minmax(0, 1fr)",
    gap: "var(--space-5)",
    minWidth: 0,
    "&:empty": { display: "none" },
  },
  chat: {
    display: "flex",
    flexDirection: "column",
    boxSizing: "border-box",
    minWidth: 0,
    height: 480,
    padding: "var(--space-3)",
    overflow: "hidden",
    border: "1px solid var(--line)",
    borderRadius: "var(--radius-large)",
    "&:empty": { display: "none" },
    [WIDE]: { gridArea: "chat", ".m-video > &": { height: "100%", minHeight: 360 } },
    // Who watches on a phone finds the chat below the picture, not below all that is told of the session.
    [NARROW]: { "[data-m=stage] ~ &:not(.m-threads)": { order: -2 } },
    // Only a chat scrolls by itself. Threads are as long as their posts, and have frames of their own.
    "&.m-threads": { height: "auto", minHeight: 0, padding: 0, overflow: "visible", border: 0 },
    // On paper nobody can scroll, and nobody can begin a conversation.
    "@media print": { height: "auto", overflow: "visible", "&:has(.emptyState)": { display: "none" } },
  },
  status: {
    display: "grid",
    justifyItems: "start",
    gap: "var(--space-4)",
    padding: "var(--space-5)",
    borderRadius: "var(--radius-large)",
    background: "var(--tint)",
    [NARROW]: { order: -1 },
    "& p": { margin: 0 },
    "& .status_text": { fontSize: "var(--text-l)", fontWeight: 600 },
    "&.m-canceled": { marginBottom: "var(--space-5)" },
    "&.m-now .status_text:before": {
      content: '""',
      display: "inline-block",
      width: "0.6em",
      height: "0.6em",
      marginRight: "0.5em",
      borderRadius: "50%",
      background: "var(--danger)",
    },
    "& .status_more": { color: "var(--quiet)" },
    "& .meeting-detail-video-picker": { width: "100%", margin: 0, padding: 0 },
  },
};

/** The player: usual, as wide as the window, or small in its corner. */
const stage = ({ isMobile, settings }: StyleContext): SheetDefinition => ({
  stage: {
    order: -2,
    minWidth: 0,
    [WIDE]: { gridArea: "stage" },
    // On phones it reaches from edge to edge.
    ...(isMobile && {
      margin: `0 ${calc(`${settings.marginRight} * -1`)} 0 ${calc(`${settings.marginLeft} * -1`)}`,
    }),
    "& .stage_frame": {
      overflow: "hidden",
      borderRadius: "var(--radius-large)",
      background: "#000",
      color: "#fff",
    },
    "& .stage_notice": { margin: 0, padding: "var(--space-7) var(--space-5)", textAlign: "center" },
    "& .stage_bar": {
      display: "flex",
      alignItems: "center",
      gap: "var(--space-2)",
      padding: "var(--space-2) var(--space-4)",
    },
    "& .stage_title": {
      flex: 1,
      minWidth: 0,
      overflow: "hidden",
      fontWeight: 600,
      textOverflow: "ellipsis",
      whiteSpace: "nowrap",
    },
    "& .stage_control": {
      minHeight: "var(--touch)",
      padding: "0 var(--space-3)",
      border: 0,
      borderRadius: "var(--radius)",
      background: "transparent",
      color: "inherit",
      font: "inherit",
      whiteSpace: "nowrap",
      cursor: "pointer",
      "@media (max-width: 600px)": { "& span": { display: "none" } },
      "&:hover": { background: "rgba(255, 255, 255, 0.15)" },
    },
    // The frame around them has the proportions.
    "& .video-player": {
      position: "absolute !important",
      inset: 0,
      height: "100% !important",
      borderRadius: 0,
    },
    "& .video-player video": {
      position: "absolute",
      inset: 0,
      height: "100% !important",
      objectFit: "contain",
    },
    "&.m-theatre .stage_frame": {
      position: "fixed",
      zIndex: 1000,
      inset: 0,
      display: "grid",
      gridTemplateRows: "minmax(0, 1fr) auto",
      // Off the camera and the bars of phones.
      padding: ["top", "right", "bottom", "left"]
        .map((side) => `env(safe-area-inset-${side}, 0px)`)
        .join(" "),
      borderRadius: 0,
      // As high as the bar leaves it: the proportions would push the bar out of wide windows.
      "& > .aspect-ratio-outer-wrapper": { height: "100%", paddingBottom: "0 !important" },
    },
    // What is left of it on the page takes no room.
    "&.m-pip": { position: "absolute", "& .meeting-detail-video-picker": { display: "none" } },
    "&.m-pip .stage_frame": {
      position: "fixed",
      zIndex: 900,
      right: "var(--space-4)",
      bottom: "calc(var(--space-4) + var(--bars, 0px) + env(safe-area-inset-bottom))",
      width: "min(360px, 70vw)",
      boxShadow: "var(--shadow)",
    },
  },
});

/** When and where it is, and the way into the member's own calendar. */
const meta: SheetDefinition = {
  meta: {
    display: "grid",
    gap: "var(--space-4)",
    margin: 0,
    "& .add-to-calendar_around": { position: "relative", marginTop: "var(--space-1)" },
    "& .add-to-calendar": {
      padding: 0,
      border: 0,
      background: "none",
      color: "var(--link)",
      font: "inherit",
      fontWeight: 600,
      textAlign: "start",
      cursor: "pointer",
      "& i": { fontSize: "0.75em" },
    },
    "& .add-to-calendar_list": {
      position: "absolute",
      zIndex: 10,
      top: "100%",
      left: 0,
      minWidth: 200,
      margin: "var(--space-1) 0 0",
      padding: "var(--space-2) 0",
      border: "1px solid var(--line)",
      borderRadius: "var(--radius)",
      background: "var(--raised)",
      boxShadow: "var(--shadow)",
      listStyle: "none",
      "&[hidden]": { display: "none" },
      "& a, & button": {
        display: "flex",
        alignItems: "center",
        width: "100%",
        minHeight: "var(--touch)",
        padding: "0 var(--space-4)",
        color: "var(--ink)",
        textDecoration: "none",
        "&:hover": { background: "var(--tint)" },
      },
    },
    "& .meta_line": { display: "flex", gap: "var(--space-3)", textAlign: "start" },
    "& .meta_line > div": { minWidth: 0, overflowWrap: "anywhere" },
    "& .meta_line > i": {
      flex: "none",
      width: "1.25em",
      marginTop: "0.2em",
      color: "var(--quiet)",
      textAlign: "center",
    },
  },
};

/** Who speaks, and who else comes. */
function people(): SheetDefinition {
  return {
    speakers: { ...child(".heading", { margin: "0 0 var(--space-4)" }), ...peopleInText() },
    // Without any session inside this one there is an empty frame.
    children: { "&:has(> [data-m=children]:empty)": { display: "none" } },
    audience: {
      "& small": { color: "var(--quiet)", fontSize: "var(--text-m)", fontWeight: 400 },
      "& ul": { display: "grid", gap: "var(--space-3)", margin: 0, padding: 0, listStyle: "none" },
      ...child(".heading", { margin: "0 0 var(--space-3)", fontSize: "var(--text-l)" }),
      "& .paginate-button": { marginTop: "var(--space-3)" },
    },
  };
}

/** The organisations that present themselves here. */
const organizations: SheetDefinition = {
  zemloOrganizations: {
    "& .organization-list": {
      display: "flex",
      flexWrap: "wrap",
      gap: 15,
      margin: "8px 0 0",
      padding: 0,
      listStyle: "none",
    },
    "& a": {
      display: "flex",
      alignItems: "center",
      gap: "var(--space-3)",
      color: "inherit",
      fontWeight: 600,
      overflowWrap: "anywhere",
    },
    "& img": {
      display: "block",
      maxWidth: 160,
      maxHeight: 56,
      borderRadius: "var(--radius)",
      objectFit: "contain",
    },
  },
};

/** The page of a meeting: what it is about, who speaks, and its video while there is one. */
function meetingDetails(context: StyleContext): SheetDefinition {
  const ground = backgroundUnder(context);
  const { "@global": aroundCards, ...card } = cards(context);
  return {
    "@global": extendStyles(extendStyles(aroundCards, messagesListGlobal(context)), surveyGlobal(context)),
    section: {
      extend: [recordSection(context), messagesListSection(context)],
      // Its width is that of the column: margins would push it out.
      maxWidth: calc(`100% - ${context.settings.marginLeft} - ${context.settings.marginRight}`),
      ...columnSidesOf(context),
      // The title above it brings the room between them.
      paddingTop: context.userSettings.paddingTop ?? 0,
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
      "& .webinar-status-meeting-card": { marginTop: 20, textAlign: "left" },
      "& .webinar-status-meeting-card-label": { marginBottom: 8, fontWeight: "600" },
    },
    ...recordFrame(context),
    ...recordParts(context),
    ...frame,
    ...stage(context),
    ...meta,
    ...meetingCards(context),
    aspectRatio,
    meetingBodyText: {
      extend: rteTextStyles(context),
      fontSize: context.userSettings.fontSize ?? "var(--text-m)",
      "& > div": { margin: 0 },
      "& > div > :first-child": { marginTop: 0 },
      "& > div > :last-child": { marginBottom: 0 },
    },
    item: {},
    attribute: attributeValues(context),
    ...people(),
    files: child(".heading", { margin: "0 0 var(--space-3)" }),
    ...organizations,
    attributeMeetingTags: {
      display: "flex",
      flexWrap: "wrap",
      gap: "var(--space-2)",
      margin: 0,
      "& .label": { ...label(context).label, margin: 0, textDecoration: "none" },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(meetingDetails);
