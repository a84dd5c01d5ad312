import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, FieldChoice, Selector } from "korvessa-platform/documents/types";
import { isClient } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import type File from "korvessa-collections/models/file";
import { raiseCapacity } from "korvessa-collections/models/meetings/capacity";
import { countAll, countDifference, type MeetingCounts } from "korvessa-collections/models/meetings/counters";
import type Membership from "korvessa-collections/models/meetings/membership";
import { getMeetingPageType } from "korvessa-collections/models/meetings/page-type";
import { peopleWithRoleKey } from "korvessa-collections/models/meetings/people-with-role";
import { type MeetingStatus, statusFor } from "korvessa-collections/models/meetings/status";
import type Forum from "korvessa-collections/models/messages/forum";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import hasLabels from "korvessa-collections/models/mixins/has-labels";
import hasLocation from "korvessa-collections/models/mixins/has-location";
import hasRoles from "korvessa-collections/models/mixins/has-roles";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import type Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import moment, { type Duration, isHappeningNow, type Moment } from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import {
  MEETINGS_ZEMLO_GRACE_PERIODS,
  MEETINGS_ZEMLO_HOST_TYPES,
  MEETINGS_ZEMLO_MODE,
} from "korvessa-utilities/constants/meetings";
import { CHAT_CONFIG } from "korvessa-utilities/constants/messages";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { updateQrCodeUrl } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";

/** Where an administrator looks after the hosts of video meetings. */
const VIDEO_PORTAL = serviceAddress("videoMeetings", "https://korvessa.zoom.us");

/** Of a meeting that does not say how long it takes. */
const USUAL_MINUTES = 60;

/** A recording that has not come by then will not come. */
const MOST_HOURS_OF_PROCESSING = 24;

const { START_BEFORE_MINUTES, END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

export type MembershipsTerms = Readonly<{
  withRoleKey?: RoleKey;
  withRoleKeys?: readonly string[];
  withoutRoleKeys?: readonly RoleKey[];
  enabledForWebinarPanelist?: boolean;
  enabledForWebinarHost?: boolean;
  fields?: FieldChoice;
}>;

/** Who wants to write: how they take part in the event. */
type ChatMember = Readonly<{
  personId: string | null | undefined;
  membership?: Readonly<{ isAdmin?: boolean; isKorvessaAdmin?: boolean }> | null | undefined;
}>;

/** A session, a private meeting, a call to a booth or a trade show. */
export default class Meeting extends mix(
  collectedRecordOf(meetingSchema),
  communityOwned(),
  hasLabels(),
  hasLocation(),
  hasRoles(),
  createsSearchEntries(),
  searchable(),
) {
  /** Start and end as the community's clocks show them: in the browser, when the meeting has a time. */
  declare startsAtInTimeZone?: Moment;
  declare endsAtInTimeZone?: Moment;

  constructor(document: Document, origin?: Origin) {
    super(document, origin);
    if (isClient) this.#prepareForMembers();
  }

  #prepareForMembers(): void {
    const { startsAt, hasStartDate, hasStartTime, externalWebinar } = this;
    const isScheduled = startsAt && hasStartDate && hasStartTime && moment(startsAt).isValid();
    const hidesLinks = externalWebinar && setting("secureZoomURLs", settings.public);
    const community = isScheduled || hidesLinks ? this.community() : undefined;
    if (!community) return;
    if (isScheduled) {
      this.startsAtInTimeZone = community.getDateTimeInTimeZone(startsAt);
      this.endsAtInTimeZone = community.getDateTimeInTimeZone(this.endsAt() ?? startsAt);
    }
    if (hidesLinks) {
      const startUrl = `${community.appHost()}/zoom/admin/join?id=${this._id}`;
      this.externalWebinar = { ...externalWebinar, startUrl };
    }
  }

  getCommunity(): Community | undefined {
    return this.community();
  }

  parent(): Meeting | undefined {
    return this.parentId ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(this.parentId) : undefined;
  }

  /** Meetings that are held on the net, and posters, have a chat; all others talk in threads. */
  hasChat(): boolean {
    return this.isVirtual() || Boolean(this.isPoster);
  }

  /** The forum that the meeting's page shows. One that became virtual later has another from before. */
  forum(): Forum | undefined {
    const { _id: meetingId, communityId } = this;
    const { maxLevel } = CHAT_CONFIG;
    return getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).findOne({
      meetingId,
      communityId,
      maxLevel: this.hasChat() ? maxLevel : { $ne: maxLevel },
    });
  }

  /** Whether a member can no longer write in the meeting's forums. Administrators, hosts and panelists always can. */
  isChatClosedFor({ personId, membership }: ChatMember): boolean {
    const isClosed =
      this.isChatDisabled ||
      this.community()?.isSomeFeatureEnabled(COMMUNITY_FEATURES.EMERGENCY_DISABLE_CHAT);
    if (!isClosed || membership?.isAdmin || membership?.isKorvessaAdmin) return false;
    return !this.isZemloHostOrPanelist(personId);
  }

  /** The meeting's address in the attendee app. */
  getDetailsPageUrl(): string {
    const { isPrivate, isPoster, isTradeShow, isTalkNow } = this;
    const isVirtual = this.isVirtual();
    const type = getMeetingPageType({ isPrivate, isVirtual, isPoster, isTradeShow, isTalkNow });
    return `${this.community()?.appHost() ?? ""}${getUrl(type, { meetingId: this._id })}`;
  }

  updateQrCodeUrl(): void {
    const { _id } = this;
    updateQrCodeUrl({ _id, content: _id, collectionName: COLLECTIONS_NAMES.MEETINGS });
  }

  /** Who takes part hears of it. */
  cancel(): void {
    const { _id, communityId } = this;
    getCollection(COLLECTIONS_NAMES.MEETINGS).update(
      { _id, communityId },
      { $set: { canceledAt: new Date() } },
    );
  }

  // When it takes place

  endsAt(): Date | undefined {
    const { startsAt, duration, _endsAt } = this;
    if (_endsAt || !startsAt) return _endsAt;
    return moment(startsAt)
      .add(duration || USUAL_MINUTES, "minutes")
      .toDate();
  }

  /** Whether it is under way, given some minutes of grace. */
  isHappeningNow(minutesBefore = 0, minutesAfter = 0): boolean {
    return isHappeningNow({ startsAt: this.startsAt, endsAt: this.endsAt() }, minutesBefore, minutesAfter);
  }

  isInProgress(): boolean {
    return this.isHappeningNow();
  }

  hasEnded(graceMinutes: number = END_AFTER_MINUTES): boolean {
    const endsAt = this.endsAt();
    return endsAt !== undefined && moment(endsAt).add(graceMinutes, "minutes").isBefore();
  }

  /** Negative once the meeting has begun, or so many minutes before that. */
  getDurationUntilStart(minutesBefore = 0): Duration {
    const start = moment(this.startsAt).subtract(minutesBefore, "minutes");
    return moment.duration(start.diff(moment()));
  }

  // Where it takes place

  /** On the net: live at the video service, or as recorded videos. */
  override isVirtual(): boolean {
    return Boolean(this.enabledForZEMLO || this.enabledForVirtualVideos);
  }

  /** Whether others have to keep out of the meeting's room. */
  shouldBlockResources(): boolean {
    return Boolean(this.startsAt && !this.canceledAt && !this.removedAt);
  }

  // The live meeting at the video service

  isWebinar(): boolean {
    return this.meetingZEMLOMode === MEETINGS_ZEMLO_MODE.WEBINAR;
  }

  isMeeting(): boolean {
    return this.meetingZEMLOMode === MEETINGS_ZEMLO_MODE.GROUP_MEETING;
  }

  /** Whether each member needs a registration of their own there. */
  registrationRequired(): boolean {
    return this.isWebinar() || this.isMeeting();
  }

  /** The kind of host account that can hold the meeting. */
  getZoomLicenseType(): number {
    const { BASIC, LICENSED } = MEETINGS_ZEMLO_HOST_TYPES;
    return this.meetingZEMLOMode === MEETINGS_ZEMLO_MODE.PRIVATE_MEETING ? BASIC : LICENSED;
  }

  preferNativeClient(): boolean {
    const { meetingZEMLOMode, isTalkNow } = this;
    return Boolean(this.community()?.getPreferNativeClient(meetingZEMLOMode, Boolean(isTalkNow)));
  }

  /** The page of the host account, or that of the meeting itself. */
  getZoomAdminURL(ofMeeting = false): string {
    const { id = "", zoomUserId = "" } = this.externalWebinar ?? {};
    const page = ofMeeting ? [this.isWebinar() ? "webinar" : "meeting", id] : ["profile"];
    return `${VIDEO_PORTAL}/user/${[zoomUserId, ...page].join("/")}`;
  }

  /** Among members who meet in private nobody is the host. */
  anyoneIsAllowedToStart(): boolean {
    return Boolean(this.isPrivate && this.enabledForZEMLO);
  }

  checkAnyoneCanStart(): boolean {
    return this.anyoneIsAllowedToStart() && this.isHappeningNow(START_BEFORE_MINUTES, END_AFTER_MINUTES);
  }

  checkCanBeStarted({
    membership,
    hostOnly = false,
  }: Readonly<{ membership?: Membership | undefined; hostOnly?: boolean }>): boolean {
    if (!hostOnly && this.checkAnyoneCanStart()) return true;
    const { startUrl, joinUrl } = membership?.externalWebinar ?? {};
    const isPresenting =
      (startUrl && membership?.includesWebinarHost()) || (joinUrl && membership?.includesWebinarPanelist());
    if (isPresenting && this.isHappeningNow(START_BEFORE_MINUTES, END_AFTER_MINUTES)) return true;
    return !this.hasEnded() && this.checkIsRecorded();
  }

  /** How the live meeting stands for a member, in words and as permissions. */
  getStatus(viewer: Parameters<typeof statusFor>[1]): MeetingStatus {
    return statusFor(this, viewer);
  }

  getVideoIcon({
    meetingStatus,
    isLiveMeetingVideo,
  }: Readonly<{ meetingStatus: MeetingStatus; isLiveMeetingVideo?: boolean | undefined }>): string {
    if (!isLiveMeetingVideo) return "play-circle";
    const { isStarted, isAllowedToStart, isAllowedToJoin } = meetingStatus;
    return isStarted || isAllowedToStart || isAllowedToJoin ? "video-camera" : "clock-circle";
  }

  /** Larger meetings than expected get more seats, while there is time. */
  checkAndAdjustRecommendedCapacity(): void {
    raiseCapacity(this);
  }

  /** Whether the job that makes the booths of the trade show has yet to begin. */
  getStatusLastTradeShowJob(): Readonly<{ isReady: boolean }> {
    const id = this.tradeShowData?.lastJobId;
    const status = id ? getCollection("jobs").findOne(id)?.status : undefined;
    return { isReady: status === JOB_STATUS.WAITING.value || status === JOB_STATUS.READY.value };
  }

  // Files

  getFiles(selector: Selector = {}): File[] {
    const { filesIds = [], communityId } = this;
    if (filesIds.length === 0) return [];
    return getCollection(COLLECTIONS_NAMES.FILES)
      .find({ ...selector, _id: { $in: filesIds }, removedAt: null, communityId })
      .fetch();
  }

  checkIsRecorded(): boolean {
    return this.getFiles({ type: FILE_TYPES.VIDEO_RECORDED }).length > 0;
  }

  checkIsProcessingRecording(): boolean {
    const isExpected = this.enabledForZEMLO && this.enabledForAutoRecord && this.hasEnded(0);
    return Boolean(isExpected && !this.hasEnded(MOST_HOURS_OF_PROCESSING * 60) && !this.checkIsRecorded());
  }

  // Who takes part

  memberships(fields?: FieldChoice): Membership[] {
    const { _id: meetingId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
      .find({ meetingId, communityId }, { fields })
      .fetch();
  }

  /** Those who hold one of the community's roles that the terms describe. */
  getMemberships(terms: MembershipsTerms & Readonly<{ count: true }>): number;
  getMemberships(terms?: MembershipsTerms & Readonly<{ count?: false }>): Membership[];
  getMemberships({
    withRoleKey,
    withRoleKeys = [],
    withoutRoleKeys = [],
    fields,
    count = false,
    ...flags
  }: MembershipsTerms & Readonly<{ count?: boolean }> = {}): Membership[] | number {
    const { _id: meetingId, communityId } = this;
    const includeKeys = [...withRoleKeys, ...(withRoleKey ? [withRoleKey] : [])];
    const rolesIds = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
      .findBy("community", {
        communityId,
        ...flags,
        ...(withoutRoleKeys.length > 0 && { excludeKeys: [...withoutRoleKeys] }),
        ...(includeKeys.length > 0 && { includeKeys }),
      })
      .map(({ _id }) => _id);
    const selector = { meetingId, communityId, rolesIds: { $in: rolesIds } };
    const found = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find(selector, { fields });
    return count ? found.count() : found.fetch();
  }

  /** Of a video meeting those who host it don't count. */
  getMembershipsDefaultSystem(): Membership[] {
    const { _id: meetingId, communityId, enabledForZEMLO } = this;
    const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).find({
      communityId,
      ...(enabledForZEMLO && { enabledForWebinarHost: { $ne: true } }),
    });
    const rolesIds = { $in: roles.map(({ _id }) => _id) };
    return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
      .find({ meetingId, communityId, rolesIds })
      .fetch();
  }

  getMembershipFor({ personId }: Readonly<{ personId: string | null | undefined }>): Membership | undefined {
    const { _id: meetingId, communityId } = this;
    if (!personId) return undefined;
    return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne({
      meetingId,
      personId,
      communityId,
    });
  }

  /** Makes somebody take part; without roles in the usual one. The membership's hooks count them. */
  createMembership(personId: string, rolesIds?: readonly string[]): void {
    const { _id: meetingId, communityId } = this;
    const membership = { meetingId, personId, communityId };
    getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).upsert(membership, {
      $setOnInsert: membership,
      ...(rolesIds && { $set: { rolesIds } }),
    });
  }

  /** Whether the person presents or hosts the live meeting. */
  isZemloHostOrPanelist(personId: string | null | undefined): boolean {
    const membership = this.getMembershipFor({ personId });
    return Boolean(membership?.includesWebinarHost() || membership?.includesWebinarPanelist());
  }

  /** Those who shape a meeting may: speakers, hosts and administrators, not its audience. */
  canEditSurveys(personId: string | null | undefined): boolean {
    if (!personId) return false;
    const { communityId } = this;
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    if (profiles.findOne({ personId, communityId, removedAt: null })?.isAdmin()) return true;
    const roles = this.getMembershipFor({ personId })?.getRoles() ?? [];
    return roles.some(({ isSystem, enabledForWebinarHost }) => !isSystem || enabledForWebinarHost);
  }

  peopleIds(): string[] {
    return this.memberships({ personId: 1 }).flatMap(({ personId }) => personId ?? []);
  }

  peopleWithRole(key: RoleKey, personFields?: FieldChoice): Person[] {
    return peopleWithRoleKey({ ...this.#identity(), key, personFields });
  }

  peopleWithRoles(key: readonly RoleKey[], personFields?: FieldChoice): Person[] {
    return peopleWithRoleKey({ ...this.#identity(), key, personFields }, "$in");
  }

  /** The people with any other role; they may have this one besides. */
  peopleWithoutRole(key: RoleKey, personFields?: FieldChoice): Person[] {
    return peopleWithRoleKey({ ...this.#identity(), key, personFields }, "$ne");
  }

  #identity(): Readonly<{ meetingId: string; communityId: string }> {
    return { meetingId: this._id, communityId: this.communityId };
  }

  getSpeakersAndAttendees({ personFields }: Readonly<{ personFields?: FieldChoice }> = {}): Person[] {
    return this.peopleWithRoles([ROLES_KEYS.SPEAKER, ROLES_KEYS.ATTENDEE], personFields);
  }

  getRequestorPeople(personFields?: FieldChoice): Person[] {
    return this.peopleWithRole(ROLES_KEYS.REQUESTOR, personFields);
  }

  hasMembershipsRequestor(): boolean {
    return this.getMemberships({ withRoleKey: ROLES_KEYS.REQUESTOR, count: true }) > 0;
  }

  #profilesOf(memberships: readonly Membership[]): Profile[] {
    const personId = { $in: memberships.map((membership) => membership.personId) };
    const { communityId } = this;
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find({ personId, communityId }).fetch();
  }

  getPeopleProfiles(): Profile[] {
    return this.#profilesOf(this.memberships());
  }

  getSpeakersProfiles(withRoleKeys: readonly string[] = [ROLES_KEYS.SPEAKER]): Profile[] {
    return this.#profilesOf(this.getMemberships({ withRoleKeys }));
  }

  getMemberProfilesAndTheirRoles(): Readonly<{
    profile: Profile;
    meetingMembership: Membership | undefined;
  }>[] {
    const memberships = this.getMemberships();
    const byPerson = new Map(memberships.map((membership) => [membership.personId, membership]));
    return this.#profilesOf(memberships).map((profile) => ({
      profile,
      meetingMembership: byPerson.get(profile.personId),
    }));
  }

  // How many take part

  isOverCapacity(): boolean {
    const { capacity, membershipsCount = 0 } = this;
    return Boolean(capacity) && membershipsCount >= Number(capacity);
  }

  /** Who comes now has to wait until a seat is free. */
  isWaitListOnly(): boolean {
    return Boolean(this.enabledForWaitList) && this.isOverCapacity();
  }

  /** Nobody can come any more, not even to wait. */
  checkIsAtCapacity(): boolean {
    return !this.enabledForWaitList && this.isOverCapacity();
  }

  shouldShowCapacityToAttendees(): boolean {
    return Boolean(this.capacity) && !this.isPrivate;
  }

  hasCheckInData(): boolean {
    return Boolean(this.checkInsCount || this.checkOutsCount);
  }

  checkMembershipCanBeCreated(source: Profile | null | undefined): boolean {
    if (this.checkIsAtCapacity()) return false;
    return getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
      communityId: this.communityId,
      source,
      action: CRUD.CREATE,
      target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
      options: { group: GROUPS.MEETINGS, context: { meeting: this } },
    });
  }

  /** Counts the difference that one membership makes. */
  updateCountsByMembership(change: Parameters<typeof countDifference>[1]): void {
    countDifference(this, change);
  }

  /** Counts anew. */
  updateCounts(): MeetingCounts {
    return countAll(this);
  }

  // By what it is found

  override buildSearchEntryValue(): RawEntry {
    return { value: this.name };
  }

  /** Its own name and those of its children; the entries of its people come and go with their memberships. */
  override buildSearchCache({
    searchCacheEntryId,
  }: Readonly<{ searchCacheEntryId?: string | undefined }>): SearchEntry[] {
    const isOwn = searchCacheEntryId === undefined || searchCacheEntryId === this._id;
    const children = getCollection(COLLECTIONS_NAMES.MEETINGS).find({
      parentId: this._id,
      removedAt: null,
      ...(searchCacheEntryId !== undefined && { _id: searchCacheEntryId }),
    });
    return [
      ...(isOwn ? this.toSearchCacheEntry() : []),
      ...children.map((child) => child.toSearchCacheEntry()).flat(),
    ];
  }
}
