import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { Meeting as MeetingFields } from "korvessa-schema/models/meetings/meeting";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { logZoomApi } from "korvessa-utilities/common/logs/zoom-api";
import { MEETINGS_ZEMLO_MODE } from "korvessa-utilities/constants/meetings";
import { bookHost, findBooking, setBooking } from "korvessa-utilities/lib/zoom/hosts";
import {
  buildMeetingPayload,
  type MeetingPayload,
  toServiceMeeting,
} from "korvessa-utilities/lib/zoom/meeting-payload";
import { isGone, isPointless, requestZoomApi } from "korvessa-utilities/lib/zoom/request";

/** A meeting as the video service holds it. */
export type ZoomMeeting = Readonly<{
  zoomMeetingId: string;
  zoomUserId: string;
  startUrl?: string | undefined;
  joinUrl?: string | undefined;
  licenseCapacity?: number | undefined;
}>;

/** A meeting that may be gone here already. */
export type HeldMeeting = Readonly<
  { _id: string } & Pick<MeetingFields, "communityId" | "meetingZEMLOMode" | "externalWebinar">
>;

/** Webinars and meetings lie apart there, each under its number. */
export const pathOf = (zoomMeetingId: string, isWebinar: boolean): string =>
  `${isWebinar ? "webinars" : "meetings"}/${encodeURIComponent(zoomMeetingId)}`;

/** Its mode may have changed since the service got it. */
function isWebinarThere({
  _id,
  meetingZEMLOMode,
  externalWebinar,
}: Omit<HeldMeeting, "communityId">): boolean {
  const booking = findBooking(_id);
  if (booking?.zoomMeetingId && booking.zoomMeetingId === externalWebinar?.id) return booking.isWebinar;
  return meetingZEMLOMode === MEETINGS_ZEMLO_MODE.WEBINAR;
}

async function erase(zoomMeetingId: string, isWebinar: boolean): Promise<void> {
  try {
    await requestZoomApi("DELETE", pathOf(zoomMeetingId, isWebinar));
  } catch (error) {
    if (!isGone(error)) throw error;
  }
}

/** The number of a meeting in what the service says of it. */
export function numberIn(content: unknown): string | undefined {
  const id = memberOf(content, "id");
  return typeof id === "number" || typeof id === "string" ? String(id) : undefined;
}

type Booked = ReturnType<typeof bookHost>;

async function create(payload: MeetingPayload, { booking, licenseCapacity }: Booked): Promise<ZoomMeeting> {
  const { zoomUserId, isWebinar, meetingId } = booking;
  const path = `users/${encodeURIComponent(zoomUserId)}/${isWebinar ? "webinars" : "meetings"}`;
  const { content } = await requestZoomApi("POST", path, toServiceMeeting(payload));
  const zoomMeetingId = numberIn(content);
  if (!zoomMeetingId) throw new Error("The video service has made a meeting without a number");
  setBooking(meetingId, { ...booking, zoomMeetingId });
  const [startUrl, joinUrl] = ["start_url", "join_url"].map((name) => textOf(content, name));
  return { zoomMeetingId, zoomUserId, startUrl, joinUrl, licenseCapacity };
}

/** Has the video service hold a meeting, on the host that is named or a free one. */
export async function createMeeting(meeting: Meeting, zoomUserId?: string): Promise<ZoomMeeting> {
  const payload = buildMeetingPayload(meeting, zoomUserId);
  const previous = findBooking(meeting._id);
  logZoomApi("Creating meeting", { meetingId: meeting._id, zoomUserId });
  const booked = bookHost(payload);
  try {
    return await create(payload, booked);
  } catch (error) {
    setBooking(meeting._id, previous);
    throw error;
  }
}

/**
 * Tells the video service how the meeting is now. Another host or another kind of meeting needs a new one there, and
 * so does one that the service has lost.
 */
export async function updateMeeting(
  meeting: Meeting,
  zoomUserId?: string,
  forceReCreate = false,
): Promise<ZoomMeeting> {
  const payload = buildMeetingPayload(meeting, zoomUserId, forceReCreate);
  const { id, ...present } = meeting.externalWebinar ?? {};
  const previous = findBooking(meeting._id);
  const wasWebinar = isWebinarThere(meeting);
  const heldBy = previous?.zoomUserId ?? present.zoomUserId;
  logZoomApi("Updating meeting", { meetingId: meeting._id, zoomMeetingId: id, zoomUserId, forceReCreate });
  const booked = bookHost({ ...payload, heldBy });
  const { booking, licenseCapacity } = booked;
  const isSame = !forceReCreate && booking.zoomUserId === heldBy && booking.isWebinar === wasWebinar;
  try {
    if (id && isSame && (await change(id, payload))) {
      const toldAt = previous?.toldAt;
      setBooking(meeting._id, { ...booking, zoomMeetingId: id, ...(toldAt && { toldAt }) });
      return { ...present, zoomMeetingId: id, zoomUserId: booking.zoomUserId, licenseCapacity };
    }
    const created = await create(payload, booked);
    if (id) await eraseFormer(id, wasWebinar);
    return created;
  } catch (error) {
    setBooking(meeting._id, previous);
    throw error;
  }
}

/** Answers false when the service no longer has the meeting. */
async function change(zoomMeetingId: string, payload: MeetingPayload): Promise<boolean> {
  try {
    await requestZoomApi("PATCH", pathOf(zoomMeetingId, payload.isWebinar), toServiceMeeting(payload));
    return true;
  } catch (error) {
    if (isGone(error)) return false;
    throw error;
  }
}

/** The new meeting holds, whatever becomes of the one that it replaces. */
async function eraseFormer(zoomMeetingId: string, isWebinar: boolean): Promise<void> {
  try {
    await erase(zoomMeetingId, isWebinar);
  } catch (error) {
    console.error(`The video service still has the replaced meeting ${zoomMeetingId}:`, error);
  }
}

export async function removeMeeting(meeting: HeldMeeting): Promise<void> {
  const { _id, externalWebinar } = meeting;
  const zoomMeetingId = externalWebinar?.id;
  logZoomApi("Removing meeting", { meetingId: _id, zoomMeetingId });
  const isWebinar = isWebinarThere(meeting);
  const startsAt = findBooking(_id)?.startsAt;
  // The service does not remove what is under way.
  if (zoomMeetingId && startsAt && startsAt <= new Date()) await endMeeting({ zoomMeetingId, isWebinar });
  if (zoomMeetingId) await erase(zoomMeetingId, isWebinar);
  // The meeting may be held anew by now.
  const booking = findBooking(_id);
  if (booking?.zoomMeetingId === zoomMeetingId) setBooking(_id, undefined);
}

/** Ends a meeting for all who are still there. One that does not run is as it should be. */
export async function endMeeting({
  zoomMeetingId,
  isWebinar,
}: Readonly<{ zoomMeetingId: string; isWebinar: boolean }>): Promise<void> {
  logZoomApi("Ending meeting", { zoomMeetingId });
  try {
    await requestZoomApi("PUT", `${pathOf(zoomMeetingId, isWebinar)}/status`, { action: "end" });
  } catch (error) {
    if (!isGone(error) && !isPointless(error)) throw error;
  }
}

/** The link with which the host starts the meeting. It holds for a short time only, so it is asked for when needed. */
export async function fetchStartUrl(meeting: HeldMeeting): Promise<string | undefined> {
  const { id } = meeting.externalWebinar ?? {};
  if (!id) return undefined;
  const { content } = await requestZoomApi("GET", pathOf(id, isWebinarThere(meeting)));
  return textOf(content, "start_url");
}
