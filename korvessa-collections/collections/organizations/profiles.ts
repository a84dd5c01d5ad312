import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import { hasPicture } from "korvessa-collections/collections/mixins/has-picture";
import hooks from "korvessa-collections/collections/mixins/hooks";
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
import { mix } from "korvessa-collections/helpers/mix";
import OrganizationProfile from "korvessa-collections/models/organizations/profile";
import * as profilesQueries from "korvessa-collections/query-builders/organizations/profiles";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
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
  attributable(),
  searchable(),
  hasCustomSchema(organizationProfileSchema),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "organizations-profiles": OrganizationsProfilesCollection;
    "organizations-profiles-search": OrganizationsProfilesCollection;
  }
}

export const OrganizationsProfiles = builder(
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
