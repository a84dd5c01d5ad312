import { getCollection } from "korvessa-platform/collection/registry";
import type { FindOptions } from "korvessa-platform/collection/collection";
import type { Document } from "korvessa-platform/documents/types";
import { isClient, isCordova } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type MeetingRole from "korvessa-collections/models/meetings/role";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type { RawEntry } from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import type Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import membershipSchema from "korvessa-schema/models/meetings/membership";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  MEMBERSHIP_STATUS,
  PRIVATE_MEETING_STATUS_BY_ROLES,
  type PrivateMeetingStatus,
} from "korvessa-utilities/constants/private-meeting";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { IDENTITY_TAG } from "korvessa-utilities/constants/searchable";

/** A badge that is read twice at the door leaves its owner checked in. */
const MINUTES_BEFORE_CHECKOUT = 1;

/** The part of one person in one meeting. */
export default class Membership extends mix(
  collectedRecordOf(membershipSchema.omit("meeting", "person")),
  communityOwned(),
  createsSearchEntries(),
) {
  /** Whether the person waits for a seat. */
  readonly isWaitListed: boolean;

  constructor(document: Document, origin?: Origin) {
    super(document, origin);
    this.isWaitListed = Boolean(this.waitListedAt);
    if (isClient && setting("secureZoomURLs", settings.public)) this.externalWebinar = this.#ownLinks();
  }

  /** The system's own addresses, which lead on to the video service: its links are as good as a ticket. */
  #ownLinks(): Readonly<Record<"joinUrl" | "joinUrlWeb" | "startUrl", string>> {
    // Pages inside a phone's app have no address that a browser could open.
    const host = isCordova ? (this.community()?.appHost() ?? "") : location.origin;
    const joinUrl = `${host}/zoom/join?id=${this._id}${isCordova ? `&communityId=${this.communityId}` : ""}`;
    return { joinUrl, joinUrlWeb: `${joinUrl}&w=1`, startUrl: `${joinUrl}&s=1` };
  }

  getCommunity(): Community | undefined {
    return this.community();
  }

  getMeeting(options?: FindOptions): Meeting | undefined {
    return this.meetingId
      ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(this.meetingId, options)
      : undefined;
  }

  meeting(): Meeting | undefined {
    return this.getMeeting();
  }

  getPerson(options?: FindOptions): Person | undefined {
    return this.personId
      ? getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(this.personId, options)
      : undefined;
  }

  person(): Person | undefined {
    return this.getPerson();
  }

  /** The person as they take part in the community. */
  getProfile(options?: FindOptions): Profile | undefined {
    const { personId, communityId } = this;
    if (!personId) return undefined;
    const selector = { personId, communityId, removedAt: null };
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(selector, options);
  }

  // As what the person takes part: by their own roles, or by those of the given ids

  getRoles(rolesIds: readonly string[] = this.rolesIds ?? []): MeetingRole[] {
    if (rolesIds.length === 0) return [];
    return getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
      .find({ _id: { $in: rolesIds } })
      .fetch();
  }

  includesRole(key: RoleKey, rolesIds?: readonly string[]): boolean {
    return this.getRoles(rolesIds).some((role) => role.key === key);
  }

  includesAttendeeRole(): boolean {
    return this.includesRole(ROLES_KEYS.ATTENDEE);
  }

  includesRequestorRole(): boolean {
    return this.includesRole(ROLES_KEYS.REQUESTOR);
  }

  includesDeclinedRole(): boolean {
    return this.includesRole(ROLES_KEYS.DECLINED);
  }

  includesCanceledRole(): boolean {
    return this.includesRole(ROLES_KEYS.CANCELED);
  }

  includesUnrespondedRole(): boolean {
    return this.includesRole(ROLES_KEYS.UNRESPONDED);
  }

  includesWebinarHost(rolesIds?: readonly string[]): boolean {
    return this.getRoles(rolesIds).some(({ enabledForWebinarHost }) => enabledForWebinarHost);
  }

  includesWebinarPanelist(rolesIds?: readonly string[]): boolean {
    return this.getRoles(rolesIds).some(({ enabledForWebinarPanelist }) => enabledForWebinarPanelist);
  }

  /** The person's answer to the invitation to a private meeting. Who has called it off does not come either. */
  getPrivateMeetingStatus(): PrivateMeetingStatus {
    const keys = this.getRoles().map(({ key }) => key);
    const [status] = keys.flatMap((key) => PRIVATE_MEETING_STATUS_BY_ROLES[key] ?? []);
    if (status) return status;
    return keys.includes(ROLES_KEYS.CANCELED) ? MEMBERSHIP_STATUS.DECLINED : MEMBERSHIP_STATUS.UNRESPONDED;
  }

  /** Whether the person may see what the meeting has left behind. Some communities keep it for those who took part. */
  canAccessPostMeetingContent(): boolean {
    if (!this.community()?.restrictContentAfterMeeting) return true;
    return !this.isWaitListed && !this.includesDeclinedRole() && !this.includesCanceledRole();
  }

  /** Whether another scan of the person's badge means that they leave. */
  isReadyToCheckout(at = new Date()): boolean {
    const { checkedInAt, checkedOutAt } = this;
    if (!checkedInAt || checkedOutAt) return false;
    return !moment(checkedInAt).add(MINUTES_BEFORE_CHECKOUT, "minutes").isAfter(at);
  }

  /** The link by which the person enters the live meeting; empty when they watch it on its page. */
  getExternalWebinarUrlData(): Readonly<{ url: string | undefined; isStarting?: true }> {
    const meeting = this.getMeeting();
    const { startUrl, joinUrl } = this.externalWebinar ?? {};
    if (meeting?.anyoneIsAllowedToStart()) return { url: startUrl ?? joinUrl };
    if (this.includesWebinarHost()) {
      // The stored link is only good for some hours after the meeting was planned; ours leads to a new one.
      const hostsUrl = startUrl && isClient ? this.#ownLinks().startUrl : startUrl;
      return meeting?.externalWebinar?.isStarted
        ? { url: hostsUrl ?? joinUrl }
        : { url: hostsUrl, isStarting: true };
    }
    return { url: this.includesWebinarPanelist() || meeting?.preferNativeClient() ? joinUrl : "" };
  }

  // The meeting is found by the names of its people

  /**
   * What the person is found by, marked with what they are in the meeting. A public one does not name people who are
   * hidden.
   */
  override buildSearchEntryValue(): RawEntry {
    const profile = this.getPerson()?.profileFor(this.communityId);
    if (!profile || (profile.membership?.isVisible === false && !this.getMeeting()?.isPrivate)) return {};
    const entry = profile._searchCache?.find(({ tags }) => tags?.includes(IDENTITY_TAG));
    return { ...entry, tags: this.getRoles().map(({ key }) => key) };
  }

  pushSearchToMeeting(): void {
    this.getMeeting()?.updateSearchCacheWith(this.toSearchCacheEntry());
  }

  removeSearchFromMeeting(): void {
    const profile = this.getProfile();
    if (profile) this.getMeeting()?.removeSearchCacheEntry([profile]);
  }
}
