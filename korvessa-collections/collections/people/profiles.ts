/*
 * Stores how each person takes part in each community and keeps the surroundings in step when that
 * changes. The class is stacked from mixins; its hooks add the consequences for people,
 * communities and messages and pass on to super, sharing one context object between the before and
 * after hook of an operation. Beneath them, write, add and erase adjust what reaches the table:
 * who must stay visible, who comes back instead of being added twice, who may not be removed. The
 * remaining methods look up, create or check in, with atomic() around those that read first and
 * then write. The same class finally serves two collections, the stored profiles and the search
 * results.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import { hasPicture } from "korvessa-collections/collections/mixins/has-picture";
import { gamifiable } from "korvessa-collections/collections/mixins/gamifiable";
import countsLabels from "korvessa-collections/collections/mixins/counts-labels";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeRemove,
} from "korvessa-collections/collections/mixins/hooks";
import labelable from "korvessa-collections/collections/mixins/labelable";
import { normalizable } from "korvessa-collections/collections/mixins/normalizable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import virtualAttributes from "korvessa-collections/collections/mixins/virtual/virtual-attributes";
import { webhookable } from "korvessa-collections/collections/mixins/webhookable";
import attributable from "korvessa-collections/collections/mixins/attributable";
import hasCustomSchema from "korvessa-collections/collections/mixins/has-custom-schema";
import permissionRoles from "korvessa-collections/collections/mixins/permission-roles";
import queryableWithPermissions from "korvessa-collections/collections/mixins/queryable-with-permissions";
import synchronizable from "korvessa-collections/collections/mixins/synchronizable";
import {
  concernsName,
  followChange,
  followName,
} from "korvessa-collections/collections/people/changed-profile";
import { findEncryptedPIIData } from "korvessa-collections/collections/people/encrypted-data";
import {
  getCustomRoleNames,
  korvessaAdminRemovalSelector,
} from "korvessa-collections/collections/people/helpers";
import { isHiding, keepingVisible } from "korvessa-collections/collections/people/hiding";
import { requireCommunity, welcome, withDefaults } from "korvessa-collections/collections/people/new-profile";
import { clearUpAfter } from "korvessa-collections/collections/people/removed-profile";
import { forceUpdateProfilesMultipleEvents } from "korvessa-collections/collections/people/same-in-all-events";
import { renewFound } from "korvessa-collections/collections/people/told-to-others";
import { profileAfterRemove } from "korvessa-collections/collections/profiles/after-remove";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import AnonymousProfile from "korvessa-collections/models/people/anonymous/profile";
import type Person from "korvessa-collections/models/people/person";
import Profile from "korvessa-collections/models/people/profile";
import type User from "korvessa-collections/models/users/user";
import * as profilesQueries from "korvessa-collections/query-builders/people/profiles";
import { USER_FIELD_RESTRICTIONS } from "korvessa-collections/query-builders/users/field-restrictions";
import profileSchema from "korvessa-schema/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS } from "korvessa-utilities/constants/permissions";
import { uniq } from "korvessa-vendor/lodash";

/** By this field the profiles of different communities are known to be the same person's. */
export const FIELD_ACCOUNT = "personId";

type NewProfile = Readonly<{ personId: string; communityId: string; [field: string]: unknown }>;

/**
 * Each part can be missing by itself: a known person may have no profile in the community that was
 * asked for.
 */
type PersonData = Readonly<{
  user: User | undefined;
  person: Person | undefined;
  profile: Profile | undefined;
}>;

/**
 * The ids may be absent in the type so that callers can hand on what they have; checkIn throws
 * when either is.
 */
type CheckIn = Readonly<{
  communityId: string | null | undefined;
  personId: string | null | undefined;
  /** Who has scanned the badge. */
  interactionPersonId?: string | null | undefined;
  /** When that was; now where nobody says. */
  at?: Date | undefined;
}>;

/** The people as they take part in each community. */
class PeopleProfiles extends mix(
  mix(
    stored({
      name: COLLECTIONS_NAMES.PEOPLE_PROFILES,
      schema: profileSchema,
      record: Profile,
      associations: {
        roles: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      },
    }),
    permissionRoles({ namesOf: getCustomRoleNames, fields: ["membership", "staffOrganizationId"] }),
    aggregatable,
    hooks,
    common,
    timestampable,
    normalizable(["firstName", "lastName"]),
    hasPicture,
    trackRemoves(),
    trackable(),
    gamifiable(["ADD_PROFILE_PICTURE"]),
    webhookable(),
    countsLabels,
    sampleable,
    virtualAttributes({ attributes: ["_templateId"] }),
    redisNamespaceble,
    queryable2(profilesQueries),
  ),
  queryableWithPermissions({ group: GROUPS.PEOPLE_PROFILES }),
  persistable,
  removable,
  collectionEnhanceable(),
  countInvalidatable(),
  synchronizable({ accountIdFields: [FIELD_ACCOUNT] }),
  labelable(COLLECTIONS_NAMES.PEOPLE_PROFILES),
  attributable(),
  searchable(),
  hasCustomSchema(profileSchema),
) {
  /**
   * The defaults come last, on top of what the other layers have made of the document.
   */
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    return withDefaults(super.beforeInsert(given, options, context));
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    // Read again from the collection, since the steps below need the finished profile with its
    // methods and not the raw input.
    const profile = this.findOne(id);
    if (isServer && profile) {
      // The _templateId is declared as a virtual attribute above. It is taken from the context
      // here, not from the profile.
      welcome(profile, context["_templateId"]);
      getCollection(COLLECTIONS_NAMES.COMMUNITIES).invalidateCounts(profile.communityId);
    }
    super.afterInsert(id, document, options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    // Without changed ids both passes below do nothing; prevValues holds the earlier values by
    // profile id.
    const { changedIds = [], prevValues = {} } = context;
    if (isServer && changedIds.length > 0) {
      // The people are fetched with one query and looked up by id, instead of one query for each
      // profile. A person who is not found is handed on as undefined.
      const profiles = this.find({ _id: { $in: changedIds } }).fetch();
      const peopleIds = profiles.map(({ personId }) => personId);
      const people = getCollection(COLLECTIONS_NAMES.PEOPLE).find({ _id: { $in: peopleIds } });
      const byId = new Map(people.map((person) => [person._id, person]));
      for (const profile of profiles)
        followChange({
          profile,
          person: byId.get(profile.personId),
          modifier,
          previous: prevValues[profile._id],
        });
    }
    // Stands between the two passes on purpose: followChange runs before the other layers,
    // followName after them.
    super.afterUpdate(selector, modifier, options, result, context);
    // Most of the cost of a name change lies in reading the profiles a second time, so other
    // updates stop here. The second reading gives followName the profiles as the other layers have
    // left them.
    if (!isServer || !concernsName(modifier)) return;
    for (const profile of this.find({ _id: { $in: changedIds } }).fetch())
      followName(profile, prevValues[profile._id]);
  }

  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // A refusal from another layer has to come first, before anything that belongs to the profiles
    // is cleared up.
    if (super.beforeRemove(selector, options, context) === false) return false;
    if (!isServer) return undefined;
    // Read now because afterwards the documents can no longer be found by the selector.
    const profiles = this.table.find({ selector });
    profiles.forEach(clearUpAfter);
    // Left for afterRemove, which has no other way to learn these ids from the selector. Several
    // profiles may share a community, so those ids are made unique.
    context["peopleIds"] = profiles.map(({ personId }) => personId);
    context["communityIds"] = uniq(profiles.map(({ communityId }) => communityId));
    return undefined;
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    if (isServer) {
      const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
      // Goes by the items that were reported as removed, and does nothing when there are none.
      for (const { personId, communityId } of context.removedItems ?? [])
        renewFound({ personId, communityId });
      getCollection(COLLECTIONS_NAMES.COMMUNITIES).invalidateCounts({
        _id: { $in: context["communityIds"] },
      });
      // Only a literal true counts; a missing option means that the account is not included.
      const isIncludingAccount = options["includingAccount"] === true;
      // The helper gets the name of the context key, not the ids themselves, so "peopleIds" has to
      // be spelled as in beforeRemove.
      profileAfterRemove(this, people, context, isIncludingAccount, "peopleIds", FIELD_ACCOUNT);
    }
    super.afterRemove(selector, options, result, context);
  }

  /** Who cannot be hidden stays in the lists, whatever a form says: the schema has to be told who that is. */
  protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
    // Narrows the selector to the profiles that must stay visible.
    const kept = { ...selector, "membership.cannotBeHidden": true };
    // Ordinary writes stop at the first test and cost no query. For a hiding one, the limit of 1
    // is enough to learn whether anybody protected is among those selected.
    if (!isHiding(modifier) || this.table.count({ selector: kept, limit: 1 }) === 0)
      return super.write(selector, modifier, options);
    if (!options.multi) return super.write(selector, keepingVisible(modifier), options);
    // The selection is split in two, and $ne: true also takes in profiles that lack the field, so
    // each profile falls into one half. With Ada protected and Bob not, one is hidden and one kept
    // visible, and the answer is 1 + 1 = 2.
    return atomic(() => {
      const others = { ...selector, "membership.cannotBeHidden": { $ne: true } };
      const hidden = super.write(others, modifier, options);
      const visible = super.write(kept, keepingVisible(modifier), options);
      return { numberAffected: hidden.numberAffected + visible.numberAffected };
    });
  }

  /** Nobody is two people in one event: who was about to be removed comes back, as the new profile says. */
  protected override add(given: NewDocument, options: WriteOptions): string {
    // The new _id is set aside because the old document keeps its own. The two other ids already
    // match and need no writing.
    const { _id, personId, communityId, ...fields } = given;
    // Finds only profiles that carry the mark. An active one is not found, so a true duplicate
    // goes on to the ordinary add.
    const selector = { personId, communityId, removedAt: { $ne: null } };
    const [leaving] =
      personId && communityId ? this.table.find({ selector, limit: 1, fields: { _id: 1 } }) : [];
    if (!leaving) return super.add(given, options);
    // Only the given fields are replaced; whatever else the old profile had remains. Callers get
    // the old id back, not the one that was meant for the new document.
    this.update(leaving._id, { $set: fields, $unset: { removedAt: "" } }, { ...options, communityId });
    return leaving._id;
  }

  /** The platform's own administrators stay. */
  protected override erase(selector: Selector, options: WriteOptions): number {
    // Narrowed before erasing, so the number answered is that of the profiles really erased.
    return super.erase(korvessaAdminRemovalSelector(this, selector, options), options);
  }

  /** The id of the person's profile in a community. One that was about to be removed stays, as it is. */
  findOrCreate({ personId, communityId, ...fields }: NewProfile): string {
    // Looking and inserting belong together: otherwise two calls could both find nothing and both
    // insert.
    return atomic(() => {
      // Asks the table directly and without regard to removedAt, so a marked profile is found too.
      const [present] = this.table.find({ selector: { personId, communityId }, limit: 1 });
      if (!present) {
        // Checked only when something is about to be created; an existing profile is returned
        // without it.
        requireCommunity(communityId);
        return this.insert({ ...fields, personId, communityId });
      }
      // Takes off the mark and nothing more. The further fields are ignored for a profile that
      // exists, unlike in add, which writes them.
      if (present["removedAt"]) this.update(present._id, { $unset: { removedAt: "" } }, { communityId });
      return present._id;
    });
  }

  /** A profile of the person, in whatever community; without one they are a visitor. */
  findOrAnonymous({
    personId,
    communityId,
  }: Readonly<{ personId?: string | null | undefined; communityId?: string | undefined }>):
    | Profile
    | AnonymousProfile {
    // The communityId plays no part in this search; it only tells the visitor's profile where it
    // belongs. Profiles marked as removed are passed over.
    const found = personId ? this.findOne({ personId, removedAt: null }) : undefined;
    return found ?? new AnonymousProfile({ communityId });
  }

  findOneByExternalId(externalId: string | null | undefined, communityId: string): Profile | undefined {
    // An absent or empty number ends here and never becomes part of a query.
    if (!externalId) return undefined;
    return this.findOne({ "membership.externalId": externalId, communityId });
  }

  /** Everything that is known of a person in a community. */
  getDataByPersonId(personId: string | null | undefined, communityId: string): PersonData {
    // Without an id no person is looked up, and all three parts of the answer are undefined.
    return this.#dataOf(
      personId ? getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId) : undefined,
      communityId,
    );
  }

  /** The same for the person whose badge was scanned. */
  getDataByQrCode(
    code: string,
    community: Pick<Community, "_id" | "accountId">,
  ): PersonData & Readonly<{ isSuccess: boolean }> {
    const person = getCollection(COLLECTIONS_NAMES.PEOPLE).getByQrCode(code, community);
    const data = this.#dataOf(person, community._id);
    // Success needs all three parts, so somebody known to the account but without a profile in
    // this community gives false, with the parts that were found still in the answer.
    return { ...data, isSuccess: Boolean(data.user && data.person && data.profile) };
  }

  /**
   * Both lookups end here, so they answer in the same shape. The user is read with restricted
   * fields, as the result is meant to be handed on.
   */
  #dataOf(person: Person | undefined, communityId: string): PersonData {
    if (!person) return { user: undefined, person, profile: undefined };
    const users = getCollection(COLLECTIONS_NAMES.USERS);
    return {
      user: users.findOne(person.userId, { fields: USER_FIELD_RESTRICTIONS }),
      person,
      profile: person.profileFor(communityId),
    };
  }

  /**
   * Functions from other modules, attached as fields. They are to be called on the collection, as
   * in profiles.findEncryptedPIIData(...), because a function taken off it would lose its this.
   */
  readonly findEncryptedPIIData = findEncryptedPIIData;
  readonly forceUpdateProfilesMultipleEvents = forceUpdateProfilesMultipleEvents;

  /**
   * A launched event may write to its members. Answers how many there are. Thousands are changed while others
   * wait, and nothing follows from it: so it goes past all layers.
   */
  enableCommunicationsForAll(communityId: string): number {
    // The paths reach down to the two switches, so the rest of each membership is untouched.
    // updatedAt is set by hand because the layer for timestamps is bypassed too.
    const $set = {
      "membership.communicationPreferences.email.disableAll": false,
      "membership.communicationPreferences.push.disableAll": false,
      updatedAt: new Date(),
    };
    // The selector names the community alone, so earlier choices to switch messages off are
    // overwritten as well.
    return this.table.update({ communityId }, { $set }, { multi: true }).numberAffected;
  }

  /** Notes that somebody has come to the event. Answers whether they are new there. */
  checkIn({ communityId, personId, interactionPersonId, at = new Date() }: CheckIn): boolean {
    // Reading and noting happen as one step, so two scans at the same moment cannot both be
    // answered with true.
    return atomic(() => {
      // With either id missing the search is skipped, which leads to the same error as a profile
      // that does not exist.
      const profile =
        communityId && personId
          ? this.findOne({ communityId, personId }, { fields: { membership: 1 } })
          : undefined;
      if (!profile)
        throw new Error(`Person profile not existent (communityId=${communityId}, personId=${personId})`);
      // Say 10:00 is noted: a scan at 10:05, or at 10:00 again, answers false and writes nothing.
      // One from 9:50 that arrives afterwards replaces the time and answers true.
      const { checkedInEventAt } = profile.membership ?? {};
      // A scan from before may come later, from a door that had no connection.
      if (checkedInEventAt && checkedInEventAt <= at) return false;
      // Without a helper's id the field is left out, so an earlier one is not overwritten with
      // nothing.
      const $set = {
        "membership.checkedInEventAt": at,
        ...(interactionPersonId && { "membership.checkedInEventByPersonId": interactionPersonId }),
      };
      // Goes through the ordinary update, so the hooks follow it, unlike
      // enableCommunicationsForAll.
      this.update(profile._id, { $set }, { communityId });
      return true;
    });
  }
}

/**
 * Lets getCollection know the type behind both names; since they share the class, the search
 * collection offers the same methods.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "people-profiles": PeopleProfiles;
    "people-profiles-search": PeopleProfiles;
  }
}

export const PeopleProfileCollection = builder(PeopleProfiles, COLLECTIONS_NAMES.PEOPLE_PROFILES);

export default PeopleProfileCollection;

/** Takes the results of a search, beside what else the browser has. */
export const ProfilesSearch = builder(
  PeopleProfiles,
  COLLECTIONS_NAMES.PEOPLE_PROFILES_SEARCH,
  PeopleProfileCollection,
);
