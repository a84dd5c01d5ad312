import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import { isClient, isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import { settings } from "korvessa-platform/settings";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import createPermissions, {
  REMOVE_MODES,
} from "korvessa-collections/collections/communities/data-creators/defaults/permissions/creator";
import { RULE_SETS } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/rule-sets";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import { mix } from "korvessa-collections/helpers/mix";
import type Account from "korvessa-collections/models/accounts/account";
import type { BuildMetadata } from "korvessa-collections/models/build-metadata";
import { hostOf, portOf, type SiteKind } from "korvessa-collections/models/communities/host";
import type Image from "korvessa-collections/models/image";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import { collectedRecordOf } from "korvessa-collections/models/record";
import StyleSetting from "korvessa-collections/models/style-setting";
import communitySchema from "korvessa-schema/models/communities/community";
import type { Moment, MomentInput } from "korvessa-utilities/common/dates";
import { datesOnDemand } from "korvessa-utilities/common/dates-on-demand";
import { getAdminCommunityDomain, getCommunityDomain } from "korvessa-utilities/common/domain";
import { logPermissions } from "korvessa-utilities/common/logs/permissions";
import { noReplyAddress } from "korvessa-utilities/common/no-reply";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { textOf } from "korvessa-utilities/common/operation";
import { decrypt } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  COMMUNITY_FEATURES,
  type CommunityFeature,
  type CommunityFeatureValue,
} from "korvessa-utilities/constants/community-features";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { MEETINGS_ZEMLO_MODE } from "korvessa-utilities/constants/meetings";
import { TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { SITES } from "korvessa-utilities/constants/sites";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { updateQrCodeUrl } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";

/** Where the phones of a community's members get push notifications from. */
export type PushNotificationSettings = Readonly<{ appId?: string; apiKey?: string; communityId?: string }>;

const globalStyles = new ResultCache<StyleSetting>({ keyPrefix: "global-style", ttl: 10_000 });

/** Whether members open video meetings of a kind in the video service's own program. */
const NATIVE_CLIENT_SETTINGS = {
  [MEETINGS_ZEMLO_MODE.WEBINAR]: "preferNativeClientForWebinars",
  [MEETINGS_ZEMLO_MODE.GROUP_MEETING]: "preferNativeClientForGroupMeetings",
  [MEETINGS_ZEMLO_MODE.PRIVATE_MEETING]: "preferNativeClientForPrivateMeetings",
} as const;

const isVideoMode = (kind: string | undefined): kind is keyof typeof NATIVE_CLIENT_SETTINGS =>
  kind !== undefined && Object.hasOwn(NATIVE_CLIENT_SETTINGS, kind);

const joined = (...texts: readonly (string | undefined)[]): string => texts.filter(Boolean).join(" ");

/** An event: whom it belongs to, when it is, how it is set up. */
export default class Community extends mix(
  collectedRecordOf(
    communitySchema.omit("logoImage", "printLogoImage", "eventPickerBannerImage", "talkNowRingtone"),
  ),
  createsSearchEntries(),
  searchable(),
) {
  /**
   * A domain and addresses for mails are stored only where somebody has chosen them. All other communities have those of
   * the installation, whatever they are now.
   */
  constructor(document: Document, origin?: Origin) {
    super(document, origin);
    if (!this.slug) return;
    this.domain ||= getCommunityDomain(this.slug);
    if (!isServer) return;
    this.fromEmail ||= noReplyAddress();
    this.replyToEmail ||= noReplyAddress();
  }

  /** As what permissions see it. */
  _roles(): string[] {
    return [TARGET_ROLES.COMMUNITY];
  }

  isEvent(): boolean {
    return !this.isAccountContainer();
  }

  isAccountContainer(): boolean {
    return this.type === COMMUNITY_TYPES.ACCOUNT_CONTAINER.value;
  }

  getAccount(): Account | undefined {
    return getCollection(COLLECTIONS_NAMES.ACCOUNTS).findOne(this.accountId);
  }

  /** The community in which the account gathers its people and lists its events. */
  getContainer(): Community | undefined {
    return getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOneContainerByAccountId(this.accountId);
  }

  hasContainer(): boolean {
    return this.getContainer() !== undefined;
  }

  getScope(): Readonly<{ accountId: string; communityId: string; siteId?: string | undefined }> {
    const { accountId, _id: communityId } = this;
    const type = this.#siteKind();
    const site = getCollection(COLLECTIONS_NAMES.SITES).findOne(
      { communityId, type },
      { fields: { _id: 1 } },
    );
    return { accountId, communityId, siteId: site?._id };
  }

  /** True when one of the features is switched on. */
  isSomeFeatureEnabled(...features: readonly (CommunityFeature | CommunityFeatureValue)[]): boolean {
    const values = features.map((feature) => (typeof feature === "string" ? feature : feature.value));
    return values.some((value) => this.features?.includes(value));
  }

  /** Whether meetings of the community can be held at the video service. */
  isTradeShowOrVirtualMeetingsEnabled(): boolean {
    return this.isSomeFeatureEnabled(COMMUNITY_FEATURES.TRADE_SHOW, COMMUNITY_FEATURES.MEETINGS_ZEMLO);
  }

  isSingleSignOnEnabled(): boolean {
    return Boolean(this.isSsoEnabled);
  }

  /**
   * The same instant as a clock shows it at the event, or at the attendee where the community wants that. Those
   * who administer an event always see its own time.
   */
  getDateTimeInTimeZone(date?: MomentInput): Moment {
    const moment = datesOnDemand();
    const isAtAttendee = isClient && !isAdmin && this.useAttendeeTimeZone;
    const timeZone = isAtAttendee ? moment.tz.guess() : this.timeZone;
    return timeZone ? moment(date).tz(timeZone) : moment(date);
  }

  /**
   * The day of what has no hour, from its first moment on the clock that is shown. It is the same day for everybody,
   * wherever they are: that on which the date lies at the event.
   */
  getDayInTimeZone(date: MomentInput): Moment {
    const shown = this.getDateTimeInTimeZone(date);
    const zone = shown.tz();
    if (!this.timeZone || !zone || zone === this.timeZone) return shown.startOf("day");
    return shown.tz(this.timeZone).startOf("day").tz(zone, true);
  }

  /** The address of the community's pages. */
  appHost(publicSettings: Readonly<Fields> = settings.public, siteKind: SiteKind = this.#siteKind()): string {
    const { appHost, forceSSL } = publicSettings;
    const host = hostOf(this.domain ?? "", siteKind, appHost);
    return `${forceSSL ? "https" : "http"}://${host}${portOf(appHost)}`;
  }

  /** The host of the pages from which the community is administered, without a scheme. */
  adminHost(): string {
    return `${getAdminCommunityDomain(this.slug ?? "")}${portOf(settings.public["adminHost"])}`;
  }

  #siteKind(): SiteKind {
    return this.websiteEnabled ? SITES.WEBSITE.type : SITES.EVENT_APP.type;
  }

  getPreferNativeClient(kind: string | undefined, isTalkNow = false): boolean {
    if (isTalkNow) return Boolean(this.preferNativeClientForTalkNow);
    return isVideoMode(kind) && Boolean(this[NATIVE_CLIENT_SETTINGS[kind]]);
  }

  logoImage(): Image | undefined {
    return this.#image(this.logoImageId);
  }

  printLogoImage(): Image | undefined {
    return this.#image(this.printLogoImageId);
  }

  eventPickerBannerImage(): Image | undefined {
    return this.#image(this.eventPickerBannerImageId);
  }

  talkNowRingtone(): Image | undefined {
    return this.#image(this.talkNowRingtoneId);
  }

  #image(id: string | undefined): Image | undefined {
    return id ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(id) : undefined;
  }

  /** Whether the community has a phone app of its own. */
  isNativeAppEnabled(): boolean {
    return this.getBuildMetaData({ _id: 1 }) !== undefined;
  }

  getBuildMetaData(fields?: FieldChoice): BuildMetadata | undefined {
    const metadata = getCollection(COLLECTIONS_NAMES.NATIVE_APPS_BUILD_METADATA);
    return metadata.findOne({ communityId: this._id }, { fields });
  }

  /** Communities without an app of their own are reached through that of their account. Browsers get no key. */
  getPushNotificationSettings(): PushNotificationSettings {
    const { appId, apiKey } = this.getBuildMetaData()?.pushNotifications ?? {};
    if (appId && isClient) return { appId, communityId: this._id };
    if (appId && apiKey) return { appId, apiKey: decrypt(apiKey), communityId: this._id };
    return this.isAccountContainer() ? {} : (this.getContainer()?.getPushNotificationSettings() ?? {});
  }

  /** The style that all widgets share, as far as they have none of their own. */
  getGlobalStyleSetting(): StyleSetting {
    const { _id: communityId, globalStyleSettingId } = this;
    return globalStyles.recall([communityId, globalStyleSettingId], () => {
      const styleSettings = getCollection(COLLECTIONS_NAMES.STYLE_SETTINGS);
      const type = STYLE_SETTINGS.GLOBAL;
      return (
        (globalStyleSettingId && styleSettings.findOne({ _id: globalStyleSettingId, communityId })) ||
        styleSettings.findOne({ communityId, type }) ||
        new StyleSetting(
          { _id: communityId, communityId, type, styles: {}, theme: {}, updatedAt: this.createdAt },
          styleSettings,
        )
      );
    });
  }

  gameStartsAtMoment(): Moment | undefined {
    const startsAt = this.gameSettings?.startsAt;
    return startsAt ? this.getDateTimeInTimeZone(startsAt) : undefined;
  }

  gameEndsAtMoment(): Moment | undefined {
    const endsAt = this.gameSettings?.endsAt;
    return endsAt ? this.getDateTimeInTimeZone(endsAt) : undefined;
  }

  /** Whether members earn points now. */
  canGamifyAction(): boolean {
    if (!this.gameSettings || !this.isSomeFeatureEnabled(COMMUNITY_FEATURES.GAMIFICATION)) return false;
    const hasStarted = !this.gameStartsAtMoment()?.isAfter();
    return hasStarted && !this.gameEndsAtMoment()?.isBefore();
  }

  /** Whether a profile is among the players. Without a filter that chooses them everybody is. */
  isPlayerInGame(profileId: string): boolean {
    const { _id: communityId } = this;
    const conditions = getCollection(COLLECTIONS_NAMES.FILTERS).findForGame(communityId)?.toSearchBy() ?? [];
    if (conditions.length === 0) return true;
    const isProfile = { field: "_id", value: profileId, comparator: COMPARATOR_OPERATOR.EQUALS };
    const terms = { _id: profileId, communityId, searchBy: [...conditions, isProfile] };
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    return profiles.findBy("search", terms, { disablePermissionCheck: true }).count() > 0;
  }

  updateCounts(): void {
    const { _id: communityId } = this;
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const profilesCount = profiles
      .findBy("community", { communityId }, { disablePermissionCheck: true })
      .count();
    const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
    communities.update(communityId, { $set: { profilesCount } }, { noHooks: true }, buildNoopThrow());
  }

  /** Gives the community the rules of its mode anew; what administrators have made of them stays when they may. */
  resetPermissions(): void {
    if (!isServer) return;
    const { _id, permissionsMode, isPermissionsCustomized } = this;
    const removeMode = isPermissionsCustomized ? REMOVE_MODES.CLEAR : REMOVE_MODES.RESET;
    logPermissions(`creating permissions with removeMode ${removeMode} ${_id}`);
    createPermissions(_id, permissionsMode && RULE_SETS[permissionsMode], { removeMode });
  }

  /** Has the code made that stands for the event. */
  updateQrCodeUrl(): void {
    const { _id } = this;
    updateQrCodeUrl({ _id, content: _id, collectionName: COLLECTIONS_NAMES.COMMUNITIES });
  }

  override buildSearchEntryValue(): RawEntry {
    return { value: joined(this._id, this.name, this.slug, this.domain) };
  }

  /** Support finds a community also by its customer, and by who looks after them. */
  override buildSearchCache(): SearchEntry[] {
    const account = isServer ? this.getAccount() : undefined;
    if (!account) return [];
    const { _id, companyName, happinessOwnerId } = account;
    const owner = happinessOwnerId && getCollection(COLLECTIONS_NAMES.USERS).findOne(happinessOwnerId);
    return [
      ...this.toSearchCacheEntry(),
      { _id, ref: COLLECTIONS_NAMES.ACCOUNTS, value: joined(_id, companyName, happinessOwnerId) },
      ...(owner
        ? [
            {
              _id: owner._id,
              ref: COLLECTIONS_NAMES.USERS,
              value: joined(
                owner._id,
                textOf(owner.profile, "name"),
                owner.username,
                owner.emails?.[0]?.address,
              ),
            },
          ]
        : []),
    ];
  }
}
