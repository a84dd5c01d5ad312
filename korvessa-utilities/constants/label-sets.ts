import { table, type ValueOf } from "./table";

/** The keys of the labels that the system itself gives to meetings. */
export const MEETINGS_LABELS_KEYS = table({ PRIVATE: "private", TALK_NOW: "talk-now" });

export type MeetingLabelKey = ValueOf<typeof MEETINGS_LABELS_KEYS>;

export const MEETING_LABELS_COLORS = table({ [MEETINGS_LABELS_KEYS.TALK_NOW]: "#1877E2" });

export const MEETING_LABELS_NAMES = table({ [MEETINGS_LABELS_KEYS.TALK_NOW]: "Talk Now" });

export const LABELS_HELP_TEXT_BY_KEY = table({
  [MEETINGS_LABELS_KEYS.PRIVATE]: "This label will be applied to, and displayed on, all private meetings.",
  [MEETINGS_LABELS_KEYS.TALK_NOW]: "This label will be applied to, and displayed on, all talk now meetings.",
});

/** How many labels are shown as the popular ones. */
export const POPULAR_LABELS_LIMIT = 10;
