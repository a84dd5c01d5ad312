/*
 * Stores a join link for one membership, in one of two ways. Where the meeting requires
 * registration, the member is registered at the video service and the link from its answer is
 * kept. Otherwise, or when registering throws, the meeting's shared link is extended with the
 * member's email and name.
 */
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { logZEMLO } from "korvessa-utilities/common/logs/zemlo";
import { requireMeeting, updateMembership } from "korvessa-utilities/lib/zoom/manager/helpers";
import { addRegistrant } from "korvessa-utilities/lib/zoom/zoom-api";

const ANONYMOUS = "anonymous";

type Identity = Readonly<Record<"email" | "firstName" | "lastName", string>>;

/** Under which name the video service knows a member. */
function identityOf(membership: Membership): Identity {
  const person = membership.getPerson();
  if (!person) throw new Error(`The membership ${membership._id} belongs to nobody`);
  const profile = person.profileFor(membership.communityId);
  // An empty name counts as missing, and each part falls back by itself: "Ana" without a last name
  // in either place becomes "Ana anonymous".
  return {
    email: person.getPrimaryOrFakeEmail(),
    firstName: profile?.firstName || person.firstName || ANONYMOUS,
    lastName: profile?.lastName || person.lastName || ANONYMOUS,
  };
}

const meetingOf = ({ meetingId }: Membership): Meeting =>
  requireMeeting(meetingId, "registering member", "The meeting doesn't exist");

const ownerOf = ({ communityId, meetingId, personId }: Membership) => ({ communityId, meetingId, personId });

export async function registerMembership(membership: Membership): Promise<void> {
  const { _id: meetingId, communityId } = meetingOf(membership);
  const identity = identityOf(membership);
  const { joinUrl, zoomRegistrantId } = await addRegistrant({ meetingId, communityId, ...identity });
  if (joinUrl) updateMembership({ joinUrl, zoomRegistrantId, ...ownerOf(membership) });
  else logZEMLO(`Join URL was not created to ${identity.email}`);
}

const toBase64 = (text: string): string => Buffer.from(text, "utf8").toString("base64");

/** The meeting's own link, which tells the video service besides who comes. */
function personalUrl(joinUrl: string, { email, firstName, lastName }: Identity): string {
  const name = [firstName, lastName].filter(Boolean).join(" ");
  // A link that ends in "?a=1" goes on with "&email=", one without a query with "?email=".
  const mark = joinUrl.includes("?") ? "&" : "?";
  return `${joinUrl}${mark}email=${toBase64(email)}&role=0&username=${toBase64(name)}`;
}

/** Gives a member their own way into a meeting: by a registration where one is needed, else by the meeting's link. */
export async function updateMembershipZemloData(membership: Membership): Promise<void> {
  const meeting = meetingOf(membership);
  if (meeting.registrationRequired())
    try {
      await registerMembership(membership);
      // Leaving here keeps the shared link from replacing the registered one. An answer without a
      // link is only logged, not thrown, so it ends here too and the membership stays as it was.
      return;
    } catch (error) {
      const which = `${meeting._id} ${membership._id}`;
      logZEMLO(`Membership registration failed, adding default joinUrl ${which}`, membership, error);
    }
  const joinUrl = meeting.externalWebinar?.joinUrl;
  // Nothing is written for a webinar's panelist, so a link that addPanelist has stored stays.
  if (!joinUrl || (meeting.isWebinar() && membership.includesWebinarPanelist())) return;
  updateMembership({ joinUrl: personalUrl(joinUrl, identityOf(membership)), ...ownerOf(membership) });
}
