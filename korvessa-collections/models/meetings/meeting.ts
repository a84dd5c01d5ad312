import { getCollection } from "korvessa-platform/collection/registry";
import { raiseCapacity } from "korvessa-collections/models/meetings/capacity";
import { countAll, countDifference, type MeetingCounts } from "korvessa-collections/models/meetings/counters";
import { LiveMeeting } from "korvessa-collections/models/meetings/live-meeting";
import { getMeetingPageType } from "korvessa-collections/models/meetings/page-type";
import { type MeetingStatus, statusFor } from "korvessa-collections/models/meetings/status";
import type Forum from "korvessa-collections/models/messages/forum";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import { textOfFields } from "korvessa-collections/models/profiles/profile";
import { stripHtmlSimple } from "korvessa-utilities/common/html-text";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { LONG_TEXT_LIMIT } from "korvessa-utilities/constants/meetings";
import { CHAT_CONFIG } from "korvessa-utilities/constants/messages";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { updateQrCodeUrl } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";
import { partition } from "korvessa-vendor/lodash";

/** Who wants to write: how they take part in the event. */
type ChatMember = Readonly<{
  personId: string | null | undefined;
  membership?: Readonly<{ isAdmin?: boolean; isKorvessaAdmin?: boolean }> | null | undefined;
}>;

/** A session, a private meeting, a call to a booth or a trade show. */
export default class Meeting extends LiveMeeting {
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

  /** How the live meeting stands for a member, in words and as permissions. */
  getStatus(viewer: Parameters<typeof statusFor>[1]): MeetingStatus {
    return statusFor(this, viewer);
  }

  /** Larger meetings than expected get more seats, while there is time. */
  checkAndAdjustRecommendedCapacity(): void {
    raiseCapacity(this);
  }

  /** Counts the difference that one membership makes. */
  updateCountsByMembership(change: Parameters<typeof countDifference>[1]): void {
    countDifference(this, change);
  }

  /** Counts anew. */
  updateCounts(): MeetingCounts {
    return countAll(this);
  }

  override buildSearchEntryValue(): RawEntry {
    return { value: this.name };
  }

  /** Its name and what stands in the fields that the community has made searchable, which its parent and room lack. */
  #toOwnEntry(): SearchEntry[] {
    const { collectionName, communityId } = this;
    const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findFetch({
      collectionName,
      communityId,
      isSearchable: true,
      name: { $ne: "name" },
    });
    // A long description must not crowd out the labels.
    const texts = partition(attributes, (attribute) => attribute.isLabel()).map((some) =>
      textOfFields(this, some),
    );
    const fields = stripHtmlSimple(texts.join(" ").toLowerCase());
    return this.toSearchCacheEntry().map((entry) => ({
      ...entry,
      value: `${entry.value} ${fields}`.trim().slice(0, LONG_TEXT_LIMIT),
    }));
  }

  /** Its own texts and the names of its children; the entries of its people come and go with their memberships. */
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
      ...(isOwn ? this.#toOwnEntry() : []),
      ...children.map((child) => child.toSearchCacheEntry()).flat(),
    ];
  }
}
