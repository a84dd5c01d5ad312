/*
 * Builds the sheet of the page on which members arrange a meeting. newPrvMeeting starts from the
 * shared record page, adds the shared sheets for buttons, labels, people and responses, then its
 * own classes, and last those of timeStep and timeSlots. These are plain object spreads, so a
 * later class replaces an earlier one of the same name as a whole, and the order counts. The two
 * helpers get the same context and work out their text colours from it themselves.
 */
import { borderOf, columnSidesOf } from "korvessa-styles/styles/building-blocks";
import kit from "korvessa-styles/styles/kit";
import button from "korvessa-styles/styles/shared/button";
import standardForms from "korvessa-styles/styles/shared/forms";
import label from "korvessa-styles/styles/shared/label";
import person from "korvessa-styles/styles/shared/person";
import { rbcCalendarStyles } from "korvessa-styles/styles/shared/rbc-calendar";
import { recordContainer, recordFrame, recordSection } from "korvessa-styles/styles/shared/record-page";
import { responsePicker } from "korvessa-styles/styles/shared/response-picker";
import { richTextEditorStyles } from "korvessa-styles/styles/shared/rich-text-editor";
import { buttonTextColor } from "korvessa-styles/styles/look";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** A tint through which nothing shines. */
const onGround = (tint: string): string => `linear-gradient(${tint}, ${tint}) var(--ground)`;

/** The step where the time is chosen: the free times beside a calendar, on a phone one of the two. */
function timeStep(context: StyleContext): SheetDefinition {
  // This colour fills the new meeting in the calendar and also the chosen slot in timeSlots, so
  // that one choice looks alike in both places.
  const { buttonBackgroundColor } = context.settings;
  // Goes with the button's ground only. Of the events, just m-new-meeting has that ground, and its
  // rule comes after the busy one, so it wins where both classes are set. A conflict changes
  // nothing but the border, and therefore still shows on a new meeting.
  const buttonColor = buttonTextColor(context);
  // Has to be a colour that rgba can parse, not a keyword such as inherit or a CSS variable. The
  // tints made from it pass through onGround as a gradient, because CSS allows a plain colour only
  // in the lowest layer of a background.
  const color = smartColor(context);
  // Up to 767px the buttons of timeViews appear and one of the two views is hidden: the last child
  // without m-calendar, the first child with it. So the slots must come first and the calendar
  // last, and a third element between them would show in both views. On wider screens m-calendar
  // changes nothing. The calendar's height follows the window within limits: 900px give 460px,
  // 700px would give 260px and are raised to 360px, 1200px would give 760px and are cut to 640px.
  return {
    timeViews: {
      display: "none",
      marginBottom: "var(--space-4)",
      border: "1px solid var(--line-strong)",
      borderRadius: "var(--radius)",
      overflow: "hidden",
      "& button": {
        flex: "1 1",
        minHeight: "var(--touch)",
        background: "none",
        border: "none",
        color: "inherit",
        font: "inherit",
        cursor: "pointer",
        "&.m-active": { background: "var(--tint-strong)", fontWeight: "600" },
      },
      "@media (max-width: 767px)": { display: "flex" },
    },
    timeStep: {
      display: "flex",
      gap: "var(--space-6)",
      "@media (max-width: 767px)": {
        display: "block",
        "&:not(.m-calendar) > :last-child, &.m-calendar > :first-child": { display: "none" },
        // Whoever has chosen goes on without passing all the later times.
        "& + .form-actions": {
          position: "sticky",
          bottom: 0,
          zIndex: 2,
          paddingBottom: "var(--space-3)",
          background: "var(--ground)",
        },
      },
    },
    timeStepSlots: { flex: "0 0 260px", minWidth: 0 },
    timeStepCalendar: {
      flex: "1 1",
      minWidth: 0,
      height: "clamp(360px, calc(100vh - 440px), 640px)",
      "& .rbc-allday-cell": { display: "none" },
      "& .rbc-timeslot-group": { minHeight: 64 },
      "& .rbc-calendar .rbc-time-content > * + * > *": { borderColor: "var(--line)" },
      // With the element around it a rule outweighs that of the calendar.
      "& .rbc-calendar .rbc-event": {
        // On the ground, so that the lines of the hours don't run through the names.
        background: onGround("var(--tint-strong)"),
        color,
        cursor: "default",
        "&.rbc-participants-busy": { background: onGround(rgba(color, 0.12)) },
        "&.m-conflict": { borderColor: "var(--danger)" },
        "&.m-new-meeting": { background: buttonBackgroundColor, color: buttonColor },
      },
    },
  };
}

/** The free times of a day, below the buttons that lead to other days. */
function timeSlots(context: StyleContext): SheetDefinition {
  // The slots follow the radius from the settings, whereas the buttons for other days keep the
  // general --radius.
  const { borderRadius, buttonBackgroundColor } = context.settings;
  // Needed only for m-active, which fills the slot. A highlighted slot gets just the border in the
  // button's colour, so its text stays as it is.
  const buttonColor = buttonTextColor(context);
  const color = smartColor(context);
  // A busy period spans both columns, so the free slot after it begins a new row. The list scrolls
  // by itself and its height follows the window: 900px leave it 330px, while 700px would leave
  // 130px and are raised to 230px. Up to 767px the limit is lifted and the list scrolls with the
  // page; its padding of 2px keeps outlines at the edge from being clipped entirely.
  return {
    duration: {
      display: "flex",
      alignItems: "center",
      gap: "var(--space-3)",
      marginBottom: "var(--space-4)",
      fontWeight: "600",
      "& > :last-child": { flex: "1 1", fontWeight: "400" },
    },
    days: {
      display: "flex",
      alignItems: "center",
      justifyContent: "space-between",
      marginBottom: "var(--space-2)",
      fontWeight: "600",
      "& small": { fontSize: "inherit" },
      "& button": {
        width: "var(--touch)",
        height: "var(--touch)",
        background: "none",
        border: "1px solid var(--line)",
        borderRadius: "var(--radius)",
        color: "inherit",
        cursor: "pointer",
      },
      "& .m-inactive": { opacity: 0.3, cursor: "default" },
    },
    timeSlotsNote: { margin: "0 0 var(--space-2)", color: "var(--quiet)" },
    timeSlots: {
      display: "grid",
      gridTemplateColumns: "repeat(2, 1fr)",
      gap: "var(--space-2)",
      maxHeight: "clamp(230px, calc(100vh - 570px), 510px)",
      margin: 0,
      padding: 2,
      overflowY: "auto",
      listStyle: "none",
      "@media (max-width: 767px)": { maxHeight: "none" },
    },
    timeSlot: {
      boxSizing: "border-box",
      width: "100%",
      minHeight: "var(--touch)",
      padding: "0 var(--space-2)",
      background: "transparent",
      border: "1px solid var(--line-strong)",
      borderRadius,
      color,
      font: "inherit",
      cursor: "pointer",
      "&.m-highlighted": { borderColor: buttonBackgroundColor },
      "&.m-active": {
        backgroundColor: buttonBackgroundColor,
        borderColor: buttonBackgroundColor,
        color: buttonColor,
      },
    },
    timeSlotBusy: {
      gridColumn: "1 / -1",
      padding: "var(--space-1) var(--space-3)",
      background: "var(--tint)",
      borderRadius,
      color: "var(--quiet)",
    },
  };
}

/** Where members arrange a meeting among themselves: with whom, when, and about what. */
function newPrvMeeting(context: StyleContext): SheetDefinition {
  // Blocked periods get a 12% tint of the text colour, the same strength as busy times in
  // timeStep, and keep the full colour for their text.
  const color = smartColor(context);
  // In the section, paddingTop stands last so that it wins over the padding of the record page; a
  // value of 0 set by people counts, as only a missing one falls back. For columns the frame's own
  // rules are spread in again, because an entry with rowGap alone would replace the whole class
  // and lose its layout.
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...recordSection(context),
      ...borderOf(context.userSettings),
      ...columnSidesOf(context),
      // Its title stands as high as those of other pages.
      paddingTop: context.userSettings.paddingTop ?? "var(--space-5)",
    },
    container: {
      extend: recordContainer(context),
      "& .rbc-calendar": {
        extend: rbcCalendarStyles(context),
        "& .blocked-period": { backgroundColor: rgba(color, 0.12), color },
      },
    },
    ...recordFrame(context),
    ...button(context),
    ...label(context),
    ...person(context),
    ...responsePicker(context),
    form: { extend: [standardForms(context), richTextEditorStyles(context)] },
    // Below each other they are one form: its fields keep their distance themselves.
    columns: { ...recordFrame(context).columns, rowGap: 0 },
    half: { flex: "1 1 320px", minWidth: 0, maxWidth: "100%" },
    steps: {
      minHeight: 24,
      margin: "0 0 var(--space-5)",
      // The kit draws its tick in the accent on a tint of it, which bright accents leave unseen.
      [`& ${kit.finishedStepIcon}`]: { background: "var(--tint-strong)", color: "var(--link)" },
    },
    summary: {
      display: "flex",
      flexWrap: "wrap",
      alignItems: "center",
      justifyContent: "space-between",
      gap: "var(--space-3) var(--space-5)",
      marginBottom: "var(--space-5)",
      padding: "var(--space-3) var(--space-4)",
      background: "var(--tint)",
      borderRadius: "var(--radius-large)",
    },
    summaryTime: {
      margin: 0,
      fontWeight: "600",
      "& span": { display: "block", fontSize: "var(--text-s)", fontWeight: "400" },
    },
    recipients: {
      display: "flex",
      flexWrap: "wrap",
      gap: "var(--space-2) var(--space-5)",
      margin: 0,
      padding: 0,
      listStyle: "none",
    },
    ...timeStep(context),
    ...timeSlots(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(newPrvMeeting);
