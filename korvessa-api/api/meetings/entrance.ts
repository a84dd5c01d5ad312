import { setTimeout as wait } from "node:timers/promises";
import { ENTRANCE_PAGE } from "korvessa-api/api/meetings/entrance-page";
import { isSignedInElsewhere } from "korvessa-api/utils/access/callers";
import { isKeptFrom } from "korvessa-api/utils/access/kept-for-owner";
import { sessionUser } from "korvessa-api/utils/access/session-user";
import { findPersonId, isAdministrator, isMember } from "korvessa-api/utils/access/standing";
import type { SignedIn } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { respond, respondJson } from "korvessa-platform/web/respond";
import { route, routeForPhones, type WebRequest } from "korvessa-platform/web/routes";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { updateMembershipZemloData } from "korvessa-utilities/lib/zoom/manager/add-registrant";
import { renewLostMeeting } from "korvessa-utilities/lib/zoom/manager/renew-lost-meeting";
import { fetchStartUrl } from "korvessa-utilities/lib/zoom/meetings";
import { isGone } from "korvessa-utilities/lib/zoom/request";

/**
 * The system's own addresses of live meetings. Whoever has a link of the video service can enter as the one to whom
 * it belongs, or even host the meeting, so browsers get these, and the service's link only when they go there.
 */

type Query = Readonly<{ id: string; isStarting: boolean; isInBrowser: boolean }>;

type Guest = SignedIn & Readonly<{ personId: string }>;

const takesPartIn = (guest: Guest, communityId: string): boolean =>
  !isSignedInElsewhere(guest, communityId) &&
  !isKeptFrom(guest.userId, communityId, () => guest) &&
  isMember(guest.personId, communityId);

/** The service's link for somebody; nothing when it is not their meeting, or they have no way in yet. */
type FindLink = (query: Query, guest: Guest) => Promise<string | undefined>;

/** One that somebody has removed at the video service is held anew: its old link leads nowhere. */
async function renewedStartUrl(meeting: Meeting): Promise<string | undefined> {
  try {
    return (await renewLostMeeting(meeting))?.externalWebinar?.startUrl;
  } catch (error) {
    _console.error(`The meeting ${meeting._id} is not held anew:`, error);
    return undefined;
  }
}

/** The stored link is only good for some hours after the meeting was planned. */
async function startUrlOf(meeting: Meeting): Promise<string | undefined> {
  try {
    return (await fetchStartUrl(meeting)) ?? meeting.externalWebinar?.startUrl;
  } catch (error) {
    if (isGone(error) && !meeting.hasEnded(0)) return renewedStartUrl(meeting);
    _console.error(`No new link for starting the meeting ${meeting._id}:`, error);
    return meeting.externalWebinar?.startUrl;
  }
}

/** In milliseconds: mostly the stored link is good, and a service that is slow holds nobody up. */
const PATIENCE = 2000;

/** Nobody hosts a private meeting: whoever comes to one that is lost has it held anew, and gets another way in. */
async function withWayIn(membership: Membership, meeting: Meeting): Promise<Membership | undefined> {
  if (!meeting.isPrivate || meeting.hasEnded(0)) return membership;
  try {
    await Promise.race([fetchStartUrl(meeting), wait(PATIENCE)]);
    return membership;
  } catch (error) {
    if (!isGone(error)) return membership;
  }
  if (!(await renewedStartUrl(meeting))) return undefined;
  await updateMembershipZemloData(membership);
  return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(membership._id);
}

/** With the id of a membership: for the member alone. */
const findMembersLink: FindLink = async ({ id, isStarting, isInBrowser }, guest) => {
  const selector = { _id: id, personId: guest.personId, removedAt: null };
  const membership = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(selector);
  const meeting = membership?.getMeeting();
  if (!membership || !meeting || !takesPartIn(guest, membership.communityId)) return undefined;
  if (isStarting && membership.includesWebinarHost()) return startUrlOf(meeting);
  const { joinUrl, joinUrlWeb } = (await withWayIn(membership, meeting))?.externalWebinar ?? {};
  return (isInBrowser && joinUrlWeb) || joinUrl;
};

/** With the id of a meeting: for its hosts and the community's administrators. */
const findHostsLink: FindLink = async ({ id }, guest) => {
  const { personId } = guest;
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: id, removedAt: null });
  if (!meeting || !takesPartIn(guest, meeting.communityId)) return undefined;
  const isHost = meeting.getMembershipFor({ personId })?.includesWebinarHost();
  return isHost || isAdministrator(personId, meeting.communityId) ? startUrlOf(meeting) : undefined;
};

const toQuery = ({ query }: WebRequest): Query => ({
  id: query.get("id") ?? "",
  isStarting: query.get("s") === "1",
  isInBrowser: query.get("w") === "1",
});

function offer(path: string, findLink: FindLink): void {
  route("GET", path, ({ headers }, response) =>
    respond(headers, response, { type: "text/html; charset=utf-8", body: ENTRANCE_PAGE }),
  );
  routeForPhones(path, async (request, response) => {
    const { headers } = request;
    const signedIn = sessionUser(headers);
    const personId = findPersonId(signedIn?.userId);
    if (!signedIn || !personId)
      return respondJson(headers, response, { message: "Please sign in, then open the link again." }, 401);
    const url = await findLink(toQuery(request), { ...signedIn, personId });
    if (url) return respondJson(headers, response, { url });
    const message = "You have no way into this meeting, or not yet. Please look at the meeting's page.";
    return respondJson(headers, response, { message }, 403);
  });
}

offer("/zoom/join", findMembersLink);
offer("/zoom/admin/join", findHostsLink);
