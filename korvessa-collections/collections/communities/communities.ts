import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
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
import { readableFields } from "korvessa-schema/readers";
import { ASSOCIATION_OPTION } from "korvessa-utilities/constants/associations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";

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
  static readonly FIELD_RESTRICTIONS = readableFields(communitySchema, "everyone");

  /** The community in which an account gathers its people and lists its events. */
  findOneContainerByAccountId(accountId: string): Community | undefined {
    return this.findOne({ accountId, type: COMMUNITY_TYPES.ACCOUNT_CONTAINER.value });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    communities: Communities;
  }
}

export const CommunitiesCollection = builder(Communities, COLLECTIONS_NAMES.COMMUNITIES);

export default CommunitiesCollection;
