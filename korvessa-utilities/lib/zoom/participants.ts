/*
 * Adds and removes the people of a meeting at the video service, with one path builder behind
 * these calls. It takes the service's id from the stored meeting, so the meeting must already be
 * held there; otherwise a not-found error is thrown before any request goes out. Nothing is
 * written to the database here: callers get the ids and join links to keep.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { logZoomApi } from "korvessa-utilities/common/logs/zoom-api";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { pathOf } from "korvessa-utilities/lib/zoom/meetings";
import { isGone, requestZoomApi } from "korvessa-utilities/lib/zoom/request";

type MeetingRef = Readonly<{ meetingId: string; communityId: string }>;
export type Panelist = Readonly<{ email: string; name: string }>;
export type AddedPanelist = Readonly<{ joinUrl: string | undefined; zoomPanelistId: string }>;
export type Registrant = Readonly<{ zoomRegistrantId: string | undefined; joinUrl: string | undefined }>;

/** Where the service has the meeting's people. */
function pathIn({ meetingId, communityId }: MeetingRef, people: "panelists" | "registrants"): string {
  // The community is part of the query, so a meeting id from another community counts as not
  // found.
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId, communityId });
  const id = meeting?.externalWebinar?.id;
  if (!meeting || !id)
    throw new MethodError(NOT_FOUND_ERROR, "The external zoom ZEMLO id is required", { meetingId });
  // Panelists exist only for webinars, so their path ignores the meeting's mode: id 7 gives
  // webinars/7/panelists, while registrants of a plain meeting get meetings/7/registrants.
  return `${pathOf(id, people === "panelists" || meeting.isWebinar())}/${people}`;
}

const isSameAddress = (one: string | undefined, other: string): boolean =>
  one?.toLowerCase() === other.toLowerCase();

/** Adds people to those who present a webinar. Their own links stand only in the service's list of all. */
export async function addPanelists(
  meeting: MeetingRef,
  panelists: readonly Panelist[],
): Promise<AddedPanelist[]> {
  logZoomApi("Adding panelists", { ...meeting, count: panelists.length });
  const path = pathIn(meeting, "panelists");
  await requestZoomApi("POST", path, { panelists });
  const { content } = await requestZoomApi("GET", path);
  const listed = memberOf(content, "panelists");
  const present: readonly unknown[] = Array.isArray(listed) ? listed : [];
  // One result for each given panelist, in the given order, matched by address whatever its case.
  return panelists.map(({ email }) => {
    const found = present.find((each) => isSameAddress(textOf(each, "email"), email));
    const zoomPanelistId = textOf(found, "id");
    // The POST has gone through by now, so those who were added stay added when this throws.
    if (!zoomPanelistId) throw new Error("The video service has not taken a panelist");
    return { joinUrl: textOf(found, "join_url"), zoomPanelistId };
  });
}

export async function removePanelist(
  meetingId: string,
  communityId: string,
  zoomPanelistId: string,
): Promise<void> {
  logZoomApi("Removing panelist", { meetingId, communityId, zoomPanelistId });
  const path = pathIn({ meetingId, communityId }, "panelists");
  try {
    await requestZoomApi("DELETE", `${path}/${encodeURIComponent(zoomPanelistId)}`);
  } catch (error) {
    // A 404 counts as removed, so a second call succeeds; a missing meeting still throws, as
    // `pathIn` runs before the try.
    if (!isGone(error)) throw error;
  }
}

/** Registers somebody as one of the audience. */
export async function addRegistrant({
  meetingId,
  communityId,
  email,
  firstName,
  lastName,
}: MeetingRef & Readonly<Record<"email" | "firstName" | "lastName", string>>): Promise<Registrant> {
  logZoomApi("Adding registrant", { meetingId, communityId });
  const registrant = { email, first_name: firstName, last_name: lastName };
  const { content } = await requestZoomApi(
    "POST",
    pathIn({ meetingId, communityId }, "registrants"),
    registrant,
  );
  // Unlike for panelists, a missing id does not throw: both fields may be undefined.
  return { zoomRegistrantId: textOf(content, "registrant_id"), joinUrl: textOf(content, "join_url") };
}
