/*
 * Builds a new community inside one atomic step, so that a failure at any point undoes what was
 * written before it. The given document is completed with defaults and stored through the callback
 * of the collection; then first data, communication, feature hooks and administrators follow, each
 * using the new id. A shared context carries that id, the account and the event to copy from to
 * the data creators. Containers take the same path, after a check that the account has none yet.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { setting } from "korvessa-platform/settings";
import { createAdmins } from "korvessa-collections/collections/communities/data-creators/admins";
import type { CreatorContext } from "korvessa-collections/collections/communities/data-creators/creator";
import {
  createDefaults,
  getDataCreators,
  requireCopiers,
} from "korvessa-collections/collections/communities/data-creators/data-creators";
import { DataCreatorTypes } from "korvessa-collections/collections/communities/data-creators/data-creator-types";
import { createTemplate } from "korvessa-collections/collections/communities/data-creators/template";
import { createUniqueSlug } from "korvessa-collections/collections/communities/slugs";
import { communicationSetUp } from "korvessa-collections/collections/communication/helpers";
import type Community from "korvessa-collections/models/communities/community";
import { _console } from "korvessa-utilities/common/console";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { textOf } from "korvessa-utilities/common/operation";
import { timed } from "korvessa-utilities/common/timed";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { runFeatureHooks } from "korvessa-utilities/constants/community-feature-hooks";
import {
  COMMUNITY_FEATURES,
  FEATURES_BY_COMMUNITY_TYPE,
} from "korvessa-utilities/constants/community-features";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { omit, uniq } from "korvessa-vendor/lodash";

const { CONTENT, PEOPLE_CONFIG, MEETINGS_CONFIG, ORGANIZATIONS_CONFIG } = DataCreatorTypes;

/** Pages refer to labels, so these come with them. */
const WITH_CONTENT = [PEOPLE_CONFIG.value, MEETINGS_CONFIG.value, ORGANIZATIONS_CONFIG.value];

/** What these need, every new community has, gets with its pages, or its people and companies with their creation. */
const PREPARED: readonly string[] = [
  COMMUNITY_FEATURES.AUTO_SCHEDULE.value,
  COMMUNITY_FEATURES.LEAD_RETRIEVAL.value,
  COMMUNITY_FEATURES.MEETINGS_MESSAGES.value,
  COMMUNITY_FEATURES.ORGANIZATION_MESSAGES.value,
  COMMUNITY_FEATURES.TALK_NOW.value,
];

/**
 * An empty text counts as not set, so that complete leaves the address out instead of storing a
 * blank one.
 */
const textSetting = (path: string): string | undefined => {
  const given = setting(path);
  return typeof given === "string" && given !== "" ? given : undefined;
};

/**
 * A type without an entry gives an empty list rather than an error.
 */
const featuresFor = (type: string): readonly string[] =>
  (Object.entries(FEATURES_BY_COMMUNITY_TYPE).find(([each]) => each === type)?.[1] ?? []).map(
    ({ value }) => value,
  );

/** The community with all that its maker has left open. */
function complete(given: NewDocument): NewDocument & Readonly<{ features: unknown }> {
  // Texts are tested with ||, so an empty slug, type or sender is replaced like a missing one. The
  // features use ??, so a maker who passes an empty list gets a community without features.
  const name = textOf(given, "name") ?? "";
  const slug = textOf(given, "slug") || createUniqueSlug(name);
  const type = textOf(given, "type") || COMMUNITY_TYPES.EVENT.value;
  const fromEmail = textOf(given, "fromEmail") || textSetting("public.emailDefaults.from");
  const replyToEmail = textOf(given, "replyToEmail") || textSetting("public.emailDefaults.replyTo");
  // A domain given by the maker is dropped. The slug is what decides the address here: "Spring
  // Fair" becomes "spring-fair", stored with the domain "spring-fair.localhost" in the tests.
  return {
    ...omit(given, "domain"),
    type,
    slug,
    features: given["features"] ?? featuresFor(type),
    fromName: textOf(given, "fromName") || name || "Korvessa",
    ...(fromEmail && { fromEmail }),
    ...(replyToEmail && { replyToEmail }),
  };
}

/** The event from which data is taken over. What belongs to another account stays there. */
function findBase(baseCommunityId: unknown, accountId: unknown): Community | undefined {
  // No base is a normal case and gives undefined. A base that was named but cannot be used is an
  // error, so that nobody gets an event without the data they asked to copy.
  if (typeof baseCommunityId !== "string" || baseCommunityId === "") return undefined;
  const base = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne({ _id: baseCommunityId });
  if (base && base.accountId === accountId) return base;
  // The same message serves for an event that does not exist and for one of another account, so
  // the answer does not reveal which it was.
  throw new MethodError(NOT_FOUND_ERROR, `The account has no event "${baseCommunityId}" to copy from`);
}

/** What the new community's first data is made of. */
function furnish(context: CreatorContext, typesToCopy: readonly string[], sampleData: boolean): void {
  const { communityId } = context;
  // timed returns a wrapped function, hence the extra call at the end; without it nothing would
  // run.
  const creators = timed(`data:creators:${communityId}`, () =>
    getDataCreators({ sampleData, typesToCopyFromPrevEvent: typesToCopy }),
  )();
  timed(`create:defaults:${communityId}`, () => createDefaults(creators, context))();
}

/**
 * The one way in which a community comes into being, as a whole or not at all: with its keys, its first data, its
 * administrators, and the job that builds its pages. `store` stores the document itself.
 */
export function createCommunity(
  { baseCommunityId, featuresToCopy, ...given }: NewDocument,
  { loggedUserId, sampleData, hasOwnContent = false }: WriteOptions,
  store: (community: NewDocument) => string,
): string {
  // baseCommunityId and featuresToCopy were split off in the parameters: they steer the creation
  // and are not stored with the community.
  return atomic(() => {
    const chosen = Array.isArray(featuresToCopy) ? featuresToCopy.map(String) : [];
    const hasContent = chosen.includes(CONTENT.value);
    // Content chosen together with the people configuration makes 2 + 3 = 5 entries, of which uniq
    // keeps 4, so no kind is copied twice.
    const typesToCopy = uniq([...chosen, ...(hasContent ? WITH_CONTENT : [])]);
    const baseCommunity = findBase(baseCommunityId, given["accountId"]);
    // Fails before the first write when a chosen kind cannot be copied, for instance because no
    // base event was given.
    requireCopiers(typesToCopy, baseCommunity);

    const apiKeys = getCollection(COLLECTIONS_NAMES.API_KEYS);
    // The keys are made before the community, whose document includes them, but their own records
    // need its id and so are inserted after it is stored.
    const keys = apiKeys.generateKeys();
    const community = { ...complete(given), isCreatingTemplate: !hasOwnContent };
    const communityId = store({ ...community, apiKeys: keys });
    apiKeys.insertKeys(keys, communityId);
    const accountId = String(given["accountId"]);
    logObjectCreation(`--> Community created communityId=${communityId}, accountId=${accountId}`);

    const context = { communityId, baseCommunity, accountId, hasOwnContent: hasOwnContent === true };
    // Samples are the default: only an explicit false leaves them out.
    furnish(context, typesToCopy, sampleData !== false);
    // Fetched at the moment of use, so the function provided last is the one that runs.
    communicationSetUp.get()(communityId);
    const features = Array.isArray(community.features) ? community.features.map(String) : [];
    // Only the features listed in PREPARED have their hooks run here, but the hooks also receive
    // the full list of features.
    const prepared = features.filter((feature) => PREPARED.includes(feature));
    runFeatureHooks({ communityId, accountId }, prepared, features);
    timed(`create:admins:${communityId}`, () =>
      createAdmins(accountId, communityId, typeof loggedUserId === "string" ? loggedUserId : undefined),
    )();
    // A maker who brings the pages needs no template job, and isCreatingTemplate was stored as
    // false to match.
    if (hasOwnContent) return communityId;
    logObjectCreation("enqueuing create template", { accountId, communityId });
    logObjectCreation("copied parts", { featuresToCopy: chosen, exists: hasContent });
    // Copied pages come first: the job goes out when they are there.
    if (!hasContent) createTemplate({ accountId, communityId }, false);
    return communityId;
  });
}

export type NewContainer = Readonly<
  Pick<Community, "accountId"> &
    Partial<Pick<Community, "timeZone" | "name" | "theme" | "isUSDateFormat" | "timeFormat">>
>;

/** Gives an account the community in which it gathers its people and lists its events. */
export function createContainer({ name = "", ...given }: NewContainer): string | null {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  // The check and the insert share one atomic step, and the insert below opens its own within it.
  return atomic(() => {
    const present = communities.findOneContainerByAccountId(given.accountId);
    if (present) {
      const reason = "Was not possible creating a new container. This account already has a container.";
      _console.error(reason, present._id);
      return null;
    }
    // No features are named, so complete fills in those of the container type.
    const container = {
      ...given,
      name,
      slug: createUniqueSlug(name),
      type: COMMUNITY_TYPES.ACCOUNT_CONTAINER.value,
      visibleOnContainer: false,
      websiteEnabled: false,
      startsAt: new Date(),
    };
    // Goes through the collection's insert and so back into createCommunity, which gives the
    // container its keys, first data and administrators, but no samples.
    return communities.insert(container, { sampleData: false });
  });
}
