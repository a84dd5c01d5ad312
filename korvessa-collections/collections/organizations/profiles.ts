/*
 * Keeps the profile that an organisation has in each community and ties other data to its life.
 * Before an insert or update, a booth given by name is turned into a locationId; afterwards the
 * server passes the profile's details to the organisation. Before a removal, the server clears
 * away what depends on the profile, such as staff rows, surveys, wishes to meet and room
 * reservations, and leaves the organisations' ids in the context for the step after it. One class
 * serves two collections, the stored one and the one for search results.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import { hasPicture } from "korvessa-collections/collections/mixins/has-picture";
import countsLabels from "korvessa-collections/collections/mixins/counts-labels";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeRemove,
  type BeforeUpdate,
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
import attributable from "korvessa-collections/collections/mixins/attributable";
import hasCustomSchema from "korvessa-collections/collections/mixins/has-custom-schema";
import permissionRoles from "korvessa-collections/collections/mixins/permission-roles";
import queryableWithPermissions from "korvessa-collections/collections/mixins/queryable-with-permissions";
import synchronizable from "korvessa-collections/collections/mixins/synchronizable";
import { givenLocationId } from "korvessa-collections/collections/meetings/given-place-and-time";
import { createForum } from "korvessa-collections/collections/organizations/create-forum";
import { profileAfterRemove } from "korvessa-collections/collections/profiles/after-remove";
import { deleteSurveysOf } from "korvessa-collections/collections/surveys/assignment";
import { mix } from "korvessa-collections/helpers/mix";
import OrganizationProfile from "korvessa-collections/models/organizations/profile";
import * as profilesQueries from "korvessa-collections/query-builders/organizations/profiles";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

/** The companies as they take part in each community. */
class OrganizationsProfilesCollection extends mix(
  mix(
    stored({
      name: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
      schema: organizationProfileSchema,
      record: OrganizationProfile,
      associations: {
        labels: COLLECTIONS_NAMES.LABELS,
        roles: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
        location: COLLECTIONS_NAMES.RESOURCES_LOCATIONS,
      },
    }),
    permissionRoles({ namesOf: () => [TARGET_ROLES.ORGANIZATION], fields: [] }),
    aggregatable,
    hooks,
    common,
    timestampable,
    normalizable(),
    hasPicture,
    trackRemoves(),
    trackable(),
    countsLabels,
    sampleable,
    redisNamespaceble,
    queryable2(profilesQueries),
  ),
  queryableWithPermissions({ group: GROUPS.ORGANIZATIONS_PROFILES }),
  persistable,
  removable,
  collectionEnhanceable(),
  countInvalidatable(),
  synchronizable({ accountIdFields: ["organizationId"] }),
  labelable(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES),
  attributable(),
  searchable(),
  hasCustomSchema(organizationProfileSchema),
) {
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    // Taken out here so that the form's field is not stored with the document; a locationId takes
    // its place.
    const { _locationIdOrName, ...fields } = super.beforeInsert(given, options, context);
    // The community comes from the fields that super returned, since the booth is looked up for
    // that community.
    const locationId = givenLocationId({ _locationIdOrName }, fields["communityId"]);
    return locationId ? { ...fields, locationId } : fields;
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    // The hook is given the plain document; findOne gives the record, whose organization() is
    // needed below.
    const profile = this.findOne(id);
    if (isServer && profile) {
      profile.organization()?.updateFromProfile(profile, buildNoopThrow());
      createForum(profile);
    }
    super.afterInsert(id, document, options, context);
  }

  override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
    const modifier = super.beforeUpdate(selector, given, options, context);
    // The modifier does not say which community it is for, so one of the changed profiles is read
    // to find out. Its community is used for the whole update, so name a booth only when the
    // profiles being updated share a community.
    const [changed] = this.table.find({ selector: { _id: { $in: context.changedIds } }, limit: 1 });
    return withBooth(modifier, changed?.["communityId"]);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    if (isServer)
      for (const profile of this.find({ _id: { $in: context.changedIds ?? [] } }).fetch())
        profile.organization()?.updateFromProfile(profile, buildNoopThrow());
    super.afterUpdate(selector, modifier, options, result, context);
  }

  /** Nobody is staff of an organisation that does not take part, and no room is reserved for it. */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // A veto from the mixins has to come first, because the clean-up below is not undone by
    // returning false later.
    if (super.beforeRemove(selector, options, context) === false) return false;
    if (!isServer) return undefined;
    // Fetched while the profiles still exist; both the loop and the ids left in the context come
    // from this one list.
    const profiles = this.find(selector).fetch();
    for (const { _id: entityId, communityId, organizationId } of profiles) {
      deleteSurveysOf({ entityId, communityId });
      // Goes through the hooks of the memberships, so each person's booth is worked out anew.
      // Without it their profiles would go on naming an organisation that has left.
      getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).remove(
        { communityId, organizationId },
        { communityId },
      );
      // The wish names the organisation's own id, not the profile's, so communityId is what
      // confines the removal to this one fair.
      getCollection(COLLECTIONS_NAMES.WANT_TO_MEET).remove(
        { communityId, requesteeId: organizationId },
        { communityId },
      );
      // Nobody could meet in a room that is kept for it alone.
      getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).update(
        { communityId, organizationsIds: organizationId },
        { $pull: { organizationsIds: organizationId } },
        { multi: true },
      );
    }
    // The key matches the first of the names that afterRemove passes on; rename both together.
    context["organizationsIds"] = profiles.map(({ organizationId }) => organizationId);
    return undefined;
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    if (isServer) {
      const organizations = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS);
      const isIncludingAccount = options["includingAccount"] === true;
      // With as const this is a tuple of two literals, so its length and order are known when it
      // is spread into the call.
      const names = ["organizationsIds", "organizationId"] as const;
      profileAfterRemove(this, organizations, context, isIncludingAccount, ...names);
    }
    super.afterRemove(selector, options, result, context);
  }
}

/** The change with the booth that a form names. An empty name, which the schema takes for none, takes it away. */
function withBooth(modifier: Modifier, communityId: unknown): Modifier {
  // The form's field is split off from both halves, since it may come in either. A $set with the
  // name "Acme" and the booth "Booth 12" ends as a $set with that name and the booth's locationId.
  const { _locationIdOrName: name, ...$set } = modifier.$set ?? {};
  const { _locationIdOrName: none, ...$unset } = modifier.$unset ?? {};
  // Compared with undefined because an $unset may carry its key with an empty string, which is
  // falsy and yet asks for a change.
  if (name === undefined && none === undefined) return modifier;
  const locationId = givenLocationId({ _locationIdOrName: name ?? "" }, communityId);
  // When no location comes out, as for an empty name, locationId goes into $unset; the other
  // changes in $set and $unset are kept.
  return locationId
    ? { ...modifier, $set: { ...$set, locationId } }
    : { ...modifier, $set, $unset: { ...$unset, locationId: "" } };
}

/**
 * Both keys name the same class, so search results have the same record type and methods as stored
 * profiles.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "organizations-profiles": OrganizationsProfilesCollection;
    "organizations-profiles-search": OrganizationsProfilesCollection;
  }
}

const OrganizationsProfiles = builder(
  OrganizationsProfilesCollection,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
);

export default OrganizationsProfiles;

/** Takes the results of a search, beside what else the browser has. */
export const ProfilesSearch = builder(
  OrganizationsProfilesCollection,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES_SEARCH,
  OrganizationsProfiles,
);
