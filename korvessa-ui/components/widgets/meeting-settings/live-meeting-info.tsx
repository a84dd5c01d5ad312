/*
 * Explains in a list when people may enter a live video meeting and when it is ended. One flag
 * picks the wording for webinars or for other meetings, and the minutes in both come from shared
 * constants. A webinar can get one more entry, with a link for starting it as the host.
 */
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { MEETINGS_ZEMLO_GRACE_PERIODS } from "korvessa-utilities/constants/meetings";
import type { ReactNode } from "korvessa-vendor/react";

const { START_BEFORE_MINUTES, JOIN_BEFORE_MINUTES, END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

const before = (minutes: number): string => `${minutes} minutes before the start time:`;
/**
 * Like the entries of both lists, a pair: the lead in bold, then the rest of the sentence.
 */
const ENDING = [
  `${END_AFTER_MINUTES} minutes after the end time:`,
  "the meeting will be automatically ended.",
];

const OF_WEBINARS = [
  [
    before(START_BEFORE_MINUTES),
    'speakers can enter a "green room" where they can be seen/heard by other speakers but not the audience.',
  ],
  [
    before(JOIN_BEFORE_MINUTES),
    'attendees will be able to join the webinar, but will not see/hear the speakers or presentation until a speaker clicks the "Start Broadcast" button.',
  ],
  ENDING,
];

const OF_MEETINGS = [
  [
    before(START_BEFORE_MINUTES),
    "meeting admins can start or join the live meeting and be seen/heard only by other admins",
  ],
  [
    before(JOIN_BEFORE_MINUTES),
    "all other attendees will be able to join the live meeting, or start it if not already started by an admin",
  ],
  ENDING,
];

type Props = Readonly<{
  isWebinar?: boolean | undefined;
  /** Lets an administrator start the meeting in the place of its host. */
  emergencyStartUrl?: string | undefined;
  /**
   * Has an effect only together with isWebinar. Who may start the meeting, and when, is for the
   * caller to decide before setting it.
   */
  canBeEmergencyStarted?: boolean | undefined;
  listItemClass?: string | undefined;
}>;

/** How the live video meeting opens and closes. */
export const LiveMeetingInfo = withElementQueries()(function LiveMeetingInfo({
  isWebinar = false,
  emergencyStartUrl,
  canBeEmergencyStarted = false,
  listItemClass = "",
}: Props) {
  // The lead is also the key, so no two entries of one list may begin with the same words. The
  // webinar's extra entry goes through here as well, which is why the text may be a node and not
  // just a string.
  const item = (lead: string | undefined, text: ReactNode) => (
    <li key={lead} className={listItemClass}>
      <strong>{lead}</strong> {text}
    </li>
  );
  return (
    <ul className="unordered-list-node">
      {(isWebinar ? OF_WEBINARS : OF_MEETINGS).map(([lead, text]) => item(lead, text))}
      {isWebinar &&
        canBeEmergencyStarted &&
        item(
          "Having trouble?",
          <>
            As an administrator you can start this Zoom meeting as the host:{" "}
            <a href={emergencyStartUrl} target="_blank" rel="noopener noreferrer">
              <strong>click here</strong>
            </a>
          </>,
        )}
    </ul>
  );
});
