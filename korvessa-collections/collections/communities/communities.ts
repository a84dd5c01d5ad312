/*
 * Stores the events and the account containers, and registers their collection under its name. An
 * insert on the server passes through add to createCommunity, which completes the document and
 * hands it back to super.add. The insert hooks look up the account, add a favicon and tell the
 * hypervisor about the community. An update has its modifier adjusted and validated beforehand,
 * and afterwards the previous values are compared with a fresh read. A removal queues a cleanup
 * job for each community. Lookups by host first turn the host name into a slug or a domain.
 */
import type { FindOptions, NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { FieldChoice, Modifier, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { settings } from "korvessa-platform/settings";
import {
  createCommunity,
  createContainer,
  type NewContainer,
} from "korvessa-collections/collections/communities/creation";
import {
  validateOrder,
  validatePrivateMeetingRange,
  validateTradeShowRange,
  withSameClocks,
} from "korvessa-collections/collections/communities/date-ranges";
import { followChange } from "korvessa-collections/collections/communities/follow-change";
import {
  numberTracks,
  withSenderName,
  withSlug,
} from "korvessa-collections/collections/communities/prepare-change";
import { isSlugFree } from "korvessa-collections/collections/communities/slugs";
import { SITES } from "korvessa-utilities/constants/sites";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import isCustomDomain from "korvessa-utilities/lib/is-custom-domain";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks, {
  type AfterInsert,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { mix } from "korvessa-collections/helpers/mix";
import Community from "korvessa-collections/models/communities/community";
import { communitiesQueries } from "korvessa-collections/query-builders/communities";
import communitySchema from "korvessa-schema/models/communities/community";
import { readableFields } from "korvessa-platform/schema/readers";
import { sluggify } from "korvessa-schema/types/helpers/domain-slug";
import { ASSOCIATION_OPTION } from "korvessa-utilities/constants/associations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { IMAGES_S3_HOST } from "korvessa-utilities/constants/images";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { leaveFilesOf } from "korvessa-utilities/lib/files/own-files";
import { addCommunity, removeCommunity } from "korvessa-utilities/lib/hypervisor/hypervisor-api";

/**
 * Each new community gets an image record of its own with these values, but all the records name
 * the same url: the file itself is not copied here.
 */
const FAVICON = {
  filename: "favicon.ico",
  mimetype: "image/x-icon",
  url: `${IMAGES_S3_HOST}favicon.ico`,
  size: 1150,
};

/** The events, each with its people and settings. */
class Communities extends mix(
  stored({
    name: COLLECTIONS_NAMES.COMMUNITIES,
    schema: communitySchema,
    record: Community,
    associations: {
      logoImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      printLogoImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      faviconImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      nativeIcon: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      nativeScreen: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      emailLogoImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      eventPickerBannerImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      talkNowRingtone: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      mainLayout: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  trackable(),
  redisNamespaceble,
  queryable2(communitiesQueries),
  persistable,
  removable,
  countInvalidatable(),
  searchable(),
  emitEvent,
) {
  /** What lists of communities read. */
  static get FIELD_RESTRICTIONS(): FieldChoice | undefined {
    // Worked out from the schema on each access, so who may read a field is decided there and not
    // in a list kept here.
    return readableFields(communitySchema, "everyone");
  }

  /**
   * A new community comes with its first data. `featuresToCopy` names the kinds that it takes over from the event
   * `baseCommunityId`. Options: `loggedUserId`, who becomes its administrator; `sampleData: false` for an event
   * without samples, `hasOwnContent` for one whose maker brings its pages and labels.
   */
  protected override add(given: NewDocument, options: WriteOptions): string {
    // The callback must lead to super.add and not to insert, which would come back here and start
    // another creation. With noHooks, or outside the server, the document is stored as given,
    // without defaults, keys, first data or administrators.
    return isServer && !options["noHooks"]
      ? createCommunity(given, options, (community) => super.add(community, options))
      : super.add(given, options);
  }

  /**
   * Sees the document after createCommunity has completed it, so the features checked here include
   * the defaults for the type when the maker named none.
   */
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    const { accountId, features } = given;
    const account = getCollection(COLLECTIONS_NAMES.ACCOUNTS).findOne(String(accountId));
    if (!account) throw new MethodError(NOT_FOUND_ERROR, `There is no account "${String(accountId)}"`);
    const isHeldOnline =
      Array.isArray(features) && features.includes(COMMUNITY_FEATURES.MEETINGS_ZEMLO.value);
    // What follows the spread wins over what the maker gave: the happiness owner is the account's,
    // and an event with online meetings has both location options disallowed even if the maker
    // allowed them.
    const document = {
      ...given,
      happinessOwnerId: account.happinessOwnerId,
      ...(isHeldOnline && {
        disallowPrivateMeetingCustomLocations: true,
        disallowPrivateMeetingReservableLocations: true,
      }),
    };
    return super.beforeInsert(document, options, context);
  }

  /**
   * The favicon record carries the community's id, so it can only be made once the community is
   * stored. Its own id then has to be written back in a second step.
   */
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    const faviconImageId = getCollection(COLLECTIONS_NAMES.IMAGES).insert({ ...FAVICON, communityId: id });
    // Passes noHooks because this completes the insert and is no change of settings that would
    // need the checks and follow-up of an ordinary update.
    this.update(id, { $set: { faviconImageId } }, { noHooks: true });
    // Read again, since the document handed to this hook does not have the favicon's id.
    this.findOne(id)?.updateQrCodeUrl();
    super.afterInsert(id, document, options, context);
    // The counterpart of removeCommunity in beforeRemove; a change to one usually concerns the
    // other.
    addCommunity(id);
  }

  /**
   * The order matters: the dates are adjusted first, so that the validations judge the adjusted
   * values and not those the caller sent. The slug and the sender's name are worked out last, on
   * the modifier that the mixins return.
   */
  override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
    if (!isServer) return super.beforeUpdate(selector, given, options, context);
    // Without changedIds the list is empty, the query below matches nothing, and the helpers get
    // no communities to work with.
    const { changedIds = [] } = context;
    const communities = this.table.find({ selector: { _id: { $in: changedIds } } });
    const dated = withSameClocks(given, communities);
    // Takes the values from one operator only: $setOnInsert counts when there is no $set.
    // validateOrder gets the whole modifier instead.
    const values = dated.$set ?? dated.$setOnInsert ?? {};
    validateOrder(dated, selector);
    validatePrivateMeetingRange(values, selector);
    validateTradeShowRange(values, selector);
    // Placed after the validations, so that a change refused by one of them has not renumbered any
    // tracks. Switching the option off, or leaving it out, numbers nothing.
    if (given.$set?.["sortMeetingsInTimeBlockByTrack"]) changedIds.forEach(numberTracks);
    const modifier = super.beforeUpdate(selector, dated, options, context);
    return withSenderName(withSlug(modifier), communities);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    if (!isServer) return;
    // The previous values are keyed by community id, so an update of several communities is
    // followed up one by one. Without prevValues the loop does nothing.
    for (const [_id, values] of Object.entries(context.prevValues ?? {})) {
      const now = this.findOne(_id);
      // Wrapped in the model so that followChange gets two objects of the same kind. The id is
      // added because it is the key of the entry.
      const before = new Community({ ...values, _id }, this);
      if (now) followChange({ before, now, isThemeForced: Boolean(options["forceTheme"]) });
    }
    super.afterUpdate(selector, modifier, options, result, context);
  }

  /** All that belongs to a community goes with it, by a job: there may be a lot. */
  override beforeRemove(selector: Selector): void {
    // Runs while the communities can still be found; afterwards the selector would no longer yield
    // the ids and accounts that the job needs.
    if (!isServer) return;
    const fields = { _id: 1, accountId: 1 } as const;
    for (const { _id: communityId, accountId } of this.find(selector, { fields }).fetch()) {
      createJob({ type: JOB_TYPES.CLEANUP_DATABASE, params: { communityId, accountId } });
      // Some of these go with the community itself, before the job comes.
      for (const name of [COLLECTIONS_NAMES.IMAGES, COLLECTIONS_NAMES.WIDGET_CONFIGS])
        leaveFilesOf(getCollection(name).table.find({ selector: { communityId } }));
      removeCommunity(communityId);
    }
  }

  /** The id of the account's new container; null when it has one already. Server only. */
  createContainer(given: NewContainer): string | null {
    return isServer ? createContainer(given) : null;
  }

  /**
   * The name is turned into a slug before it is looked up, so case and repeated spaces make no
   * difference: "SPRING  fair" is taken once "spring-fair" exists.
   */
  isNameAvailableAsSlug(name: string): boolean {
    return isSlugFree(sluggify(name));
  }

  /**
   * The selector is spread last, so an endsAt of the caller replaces the condition on the present
   * time instead of adding to it. findActive treats disabledAt in the same way.
   */
  findHasNotEnded(selector: Selector = {}, options: FindOptions = {}): Community[] {
    return this.find({ endsAt: { $gte: new Date() }, ...selector }, options).fetch();
  }

  findActive(selector: Selector = {}, options: FindOptions = {}): Community[] {
    return this.find({ disabledAt: null, ...selector }, options).fetch();
  }

  /** Those that ended so many days ago and whose members have not been asked yet how it was. */
  getEndedEvents(days: number, selector: Selector = {}, options: FindOptions = {}): Community[] {
    // With days = 7 the limit lies 7 * 86,400,000 = 604,800,000 ms back. It is an upper limit
    // only: an event that ended 30 days ago is found as well, until hasSentEndOfEventSurvey is
    // true. This method does not set that flag.
    const endsAt = { $lte: new Date(Date.now() - days * 86_400_000) };
    return this.find({ endsAt, hasSentEndOfEventSurvey: { $ne: true }, ...selector }, options).fetch();
  }

  /** Opens the event to its members, and lets it write to them. */
  launch(communityId: string, launchedByUserId?: string): void {
    // The user's id is left out when unknown, so no undefined value gets into $set. Launching
    // again writes a new launchedDate.
    const launched = {
      hasLaunched: true,
      launchedDate: new Date(),
      ...(launchedByUserId !== undefined && { launchedByUserId }),
    };
    // Both writes succeed or neither does: an event must not count as launched while its members
    // still cannot be written to.
    atomic(() => {
      this.update(communityId, { $set: launched });
      getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).enableCommunicationsForAll(communityId);
    });
  }

  /** Whoever scans a code gets what everybody may read of the event. */
  getDataByQrCode(
    id: string | null | undefined,
  ): Readonly<{ isSuccess: boolean; community: Community | undefined }> | null {
    // A missing id gives null, whereas an id that matches nothing gives isSuccess false with an
    // undefined community. Callers can tell the two apart.
    if (!id) return null;
    // If the schema yields no choice of fields, only the id is read, so the fallback narrows the
    // answer rather than opening the whole document.
    const community = this.findOne(id, { fields: this.readableFields("everyone") ?? { _id: 1 } });
    return { isSuccess: Boolean(community), community };
  }

  /** The community in which an account gathers its people and lists its events. */
  findOneContainerByAccountId(accountId: string): Community | undefined {
    // createContainer relies on this to refuse a second container, and createAdmins to find whose
    // administrators a new event takes over.
    return this.findOne({ accountId, type: COMMUNITY_TYPES.ACCOUNT_CONTAINER.value });
  }

  /** The community whose attendees come through this host. `reroute` also finds one that has moved. */
  findOneByHost(host: string, fields: FieldChoice = {}, reroute = false): Community | undefined {
    // Accepts a full URL as well as a bare host, as hostNameOf reduces it to the name; if nothing
    // is left, there is no query.
    const name = hostNameOf(host);
    if (!name) return undefined;
    const [label = ""] = name.split(".");
    // A custom domain is matched as a whole. Otherwise the first label counts, less the website
    // suffix at its end: "spring-fair.localhost" is looked up as the slug "spring-fair".
    const address = isCustomDomain(host, reroute && isAdmin)
      ? { domain: name }
      : { slug: label.replace(new RegExp(`${SITES.WEBSITE.subdomainSuffix}$`), "") };
    return this.findOneBy("enabled", { ...address, reroute }, { fields });
  }

  /** The community whose administrators come through this host. */
  findOneByAdminHost(host: string, reroute = false): Community | undefined {
    const { adminHost } = settings.public;
    const base = typeof adminHost === "string" ? hostNameOf(adminHost) : undefined;
    // Cuts the admin host off the end of the name: with the admin host "localhost",
    // "spring-fair.localhost" leaves "spring-fair".
    const slug = hostNameOf(host)?.replace(`.${base}`, "");
    return slug ? this.findOneBy("enabled", { slug, reroute }) : undefined;
  }
}

/**
 * Gives getCollection("communities") its type. It has no effect at run time, so the key has to
 * agree with the name under which the collection is built.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    communities: Communities;
  }
}

/**
 * The class itself is not exported; other modules get the built collection from here or from the
 * registry.
 */
export const CommunitiesCollection = builder(Communities, COLLECTIONS_NAMES.COMMUNITIES);

export default CommunitiesCollection;
