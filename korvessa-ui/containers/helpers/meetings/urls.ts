/*
 * Turns the flags of a meeting into a page type and that, with the meeting's id, into a path; the
 * full address is the same path put straight after the community's appHost.
 */
import { getMeetingPageType } from "korvessa-collections/models/meetings/page-type";
import { getUrl } from "korvessa-utilities/constants/system-pages";

export { getMeetingPageType };

type Flag = boolean | null | undefined;
type Meeting = Readonly<{
  _id: string;
  isPrivate?: Flag;
  isPoster?: Flag;
  isTradeShow?: Flag;
  isTalkNow?: Flag;
  isVirtual(): boolean;
}>;

/** The path of a meeting's own page. */
export function getMeetingUrl(meeting: Meeting): string {
  const { _id: meetingId, isPrivate, isPoster, isTradeShow, isTalkNow } = meeting;
  // Called on the meeting rather than taken out of it with the flags, so that the method keeps its
  // this.
  const isVirtual = meeting.isVirtual();
  return getUrl(getMeetingPageType({ isPrivate, isVirtual, isPoster, isTradeShow, isTalkNow }), {
    meetingId,
  });
}

/** The page's whole address. */
export const getMeetingFullUrl = (meeting: Meeting, community: Readonly<{ appHost(): string }>): string =>
  `${community.appHost()}${getMeetingUrl(meeting)}`;
