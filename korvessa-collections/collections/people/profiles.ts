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
import virtualAttributes from "korvessa-collections/collections/mixins/virtual/virtual-attributes";
import { webhookable } from "korvessa-collections/collections/mixins/webhookable";
import attributable from "korvessa-collections/collections/mixins/attributable";
import hasCustomSchema from "korvessa-collections/collections/mixins/has-custom-schema";
import permissionRoles from "korvessa-collections/collections/mixins/permission-roles";
import queryableWithPermissions from "korvessa-collections/collections/mixins/queryable-with-permissions";
import synchronizable from "korvessa-collections/collections/mixins/synchronizable";
import { getCustomRoleNames } from "korvessa-collections/collections/people/helpers";
import { mix } from "korvessa-collections/helpers/mix";
import Profile from "korvessa-collections/models/people/profile";
import * as profilesQueries from "korvessa-collections/query-builders/people/profiles";
import profileSchema from "korvessa-schema/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS } from "korvessa-utilities/constants/permissions";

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
    webhookable(),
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
  synchronizable({ accountIdFields: ["personId"] }),
  attributable(),
  searchable(),
  hasCustomSchema(profileSchema),
) {}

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
