import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { mix } from "korvessa-collections/helpers/mix";
import Attribute from "korvessa-collections/models/profiles/attribute";
import * as attributesQueries from "korvessa-collections/query-builders/profiles/attributes";
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The fields that communities have added to people, organisations, meetings and surveys. */
class ProfilesAttributes extends mix(
  stored({
    name: COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
    schema: attributeSchema,
    record: Attribute,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  trackable(),
  redisNamespaceble,
  queryable2(attributesQueries),
  persistable,
  collectionEnhanceable(),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "profiles-attributes": ProfilesAttributes;
  }
}

export const ProfilesAttributesCollection = builder(
  ProfilesAttributes,
  COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
);

export default ProfilesAttributesCollection;
