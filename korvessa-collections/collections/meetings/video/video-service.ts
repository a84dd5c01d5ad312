import type Membership from "korvessa-collections/models/meetings/membership";
import type { Meeting } from "korvessa-schema/models/meetings/meeting";
import { Provided } from "korvessa-utilities/common/provided";

/** Host accounts that are wanted for a time. */
export type HostsWanted = Readonly<{
  /** The kind of account, one of `MEETINGS_ZEMLO_HOST_TYPES`. */
  type: number;
  startsAt: Date | undefined;
  duration: number | undefined;
  capacity: number | undefined;
  isWebinar: boolean;
  communityId: string;
  /** The meeting that holds a host already. */
  zoomMeetingId: string | undefined;
  necessaryLicenses: number;
}>;

/** A time for which a host account is taken. */
export type HostBooking = Readonly<{ meetingId: string; startsAt: Date; _endsAt: Date }>;

/** What is needed of a meeting after it is gone from here. */
type VideoMeeting = Readonly<
  { _id: string } & Pick<Meeting, "communityId" | "meetingZEMLOMode" | "externalWebinar">
>;

type VideoUpdate = Readonly<{
  meetingId: string;
  zoomUserId?: string | undefined;
  _forceReCreate?: boolean | undefined;
  /** Every member gets a new way in. */
  forceUpdateAll?: boolean | undefined;
}>;

/**
 * What meetings and memberships need of the video service. Hosts and their bookings are our own documents, so
 * questions about them are answered at once; all else is outside work and is only called from the outbox. An
 * operation stores what the service answers. When it fails it throws and leaves the meeting as it is: only the
 * outbox knows whether it is tried again, and takes back what cannot hold.
 */
export type VideoService = Readonly<{
  /** Whether this installation has one at all. */
  isThere(): boolean;
  /** Throws when too few hosts are free. */
  check(wanted: HostsWanted): void;
  findBookedPeriods(hosts: Pick<HostsWanted, "type" | "isWebinar">): readonly HostBooking[];

  createZoomMeeting(meeting: Pick<VideoUpdate, "meetingId" | "zoomUserId">): Promise<void>;
  updateZoomMeeting(update: VideoUpdate): Promise<void>;
  removeZoomMeeting(meeting: VideoMeeting): Promise<void>;

  addPanelist(meetingId: string, personId: string): Promise<void>;
  removePanelist(
    panelist: Readonly<{ meetingId: string; communityId: string; personId: string; zoomPanelistId: string }>,
  ): Promise<void>;
  /** Gives a member their own way into the meeting. */
  updateMembershipZemloData(membership: Membership): Promise<void>;
}>;

/** The module that speaks with the service hands it in when it loads. */
export const videoService = new Provided<VideoService>("the video service");

/** While the video service has yet to take a private meeting, it may still have to go again. */
export const isUncertain = ({
  enabledForZEMLO,
  isTalkNow,
  externalWebinar,
}: Partial<Pick<Meeting, "enabledForZEMLO" | "isTalkNow" | "externalWebinar">>): boolean =>
  Boolean(enabledForZEMLO && !isTalkNow && !externalWebinar?.id) && videoService.get().isThere();
