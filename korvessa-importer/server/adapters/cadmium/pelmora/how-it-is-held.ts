/*
 * Chooses the video and capacity columns of a presentation from its course, its place as parent or
 * child, and the capacity it sends. howItIsHeld goes through KINDS, pairs of a test and a function
 * that makes the columns, and uses the first pair whose test passes. Their order therefore
 * matters: the kind for any parent or child must stay last, or it would take presentations from
 * the kinds for particular courses.
 */
import type { Fields } from "korvessa-platform/ejson";
import {
  MEETINGS_ZEMLO_CAPACITIES_ALL,
  MEETINGS_ZEMLO_MODE_NAMES,
  MEETINGS_ZEMLO_WEBINAR_CAPACITIES,
} from "korvessa-utilities/constants/meetings";

const { MEETING, WEBINAR } = MEETINGS_ZEMLO_MODE_NAMES;
const { FIVE_HUNDRED, THREE_THOUSAND } = MEETINGS_ZEMLO_WEBINAR_CAPACITIES;

const POSTER_SESSIONS = [
  "Poster Session A",
  "Poster Session B",
  "Poster Session C",
  "Poster Session D",
  "Late-Breaking Poster Session",
  "Late-Breaking Abstract Poster Session",
];
/**
 * These count as poster sessions for isPosterSession, yet KINDS holds them as live meetings and
 * ignores the capacity they send.
 */
const GATHERINGS = ["Meet the Speaker", "Networking Event", "Study Group"];

/** Those that are shown as poster sessions. */
export const isPosterSession = (course: string): boolean =>
  [...POSTER_SESSIONS, ...GATHERINGS].includes(course);

type Presentation = Readonly<{ course: string; isParent: boolean; isChild: boolean; capacity: unknown }>;

const live = (mode: string, capacity: unknown): Fields => ({
  "Enabled for ZEMLO": true,
  "Allow private meetings": true,
  "Auto Record": true,
  "Meeting Zemlo Mode": mode,
  Capacity: capacity,
  "Publish Auto Recorded Video": true,
});

type Kind = readonly [fits: (presentation: Presentation) => boolean, held: (capacity: unknown) => Fields];

/**
 * Makes a test that needs both a listed course and children. A "Scientific Session" that is itself
 * a child and has no children fails it and goes on to the general kind.
 */
const parentOf =
  (...courses: readonly string[]) =>
  ({ course, isParent }: Presentation): boolean =>
    isParent && courses.includes(course);

/**
 * A capacity that is missing, empty or 0 falls back to the default; a sent "80" stays the text
 * "80".
 */
const asWebinar = (capacity: unknown): Fields => live(WEBINAR, capacity || FIVE_HUNDRED);

/** The first kind that fits says how a presentation is held. */
const KINDS: readonly Kind[] = [
  [parentOf("Scientific Session", "Plenary Session", "Patient Perspectives"), asWebinar],
  [
    ({ course, isParent }) => isParent && course.startsWith("Community Hub"),
    (capacity) => live(MEETING, capacity || THREE_THOUSAND),
  ],
  [
    ({ course }) =>
      ["Industry Event: Industry-Supported Symposia", "Industry Event: Innovation Theater"].includes(course),
    asWebinar,
  ],
  [parentOf("Late-Breaking Abstracts", "Abstract Session"), asWebinar],
  [
    ({ course }) => GATHERINGS.includes(course),
    () => live(MEETING, MEETINGS_ZEMLO_CAPACITIES_ALL.THREE_HUNDRED),
  ],
  [
    ({ course }) => POSTER_SESSIONS.includes(course),
    (capacity) => ({
      "Enabled for ZEMLO": false,
      "Allow private meetings": true,
      "Auto Record": false,
      Capacity: capacity || 0,
      "Enabled for virtual videos": true,
    }),
  ],
  [
    ({ isParent, isChild }) => isParent || isChild,
    (capacity) => ({
      "Enabled for ZEMLO": false,
      "Allow private meetings": false,
      "Auto Record": false,
      "Meeting Zemlo Mode": null,
      Capacity: capacity || 0,
      "Publish Auto Recorded Video": false,
    }),
  ],
];

/** The columns for video and capacity. */
export function howItIsHeld(presentation: Presentation): Fields {
  // When nothing fits, the empty list leaves held undefined and its default makes the presentation
  // a webinar.
  const [, held = asWebinar] = KINDS.find(([fits]) => fits(presentation)) ?? [];
  return held(presentation.capacity);
}
