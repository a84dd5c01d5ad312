import type { FieldChoice } from "korvessa-platform/documents/types";
import { settings } from "korvessa-platform/settings";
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

  /** The community whose attendees come through this host. `reroute` also finds one that has moved. */
  findOneByHost(host: string, fields: FieldChoice = {}, reroute = false): Community | undefined {
    const name = hostNameOf(host);
    if (!name) return undefined;
    const [label = ""] = name.split(".");
    const address = isCustomDomain(host, reroute && isAdmin)
      ? { domain: name }
      : { slug: label.replace(new RegExp(`${SITES.WEBSITE.subdomainSuffix}$`), "") };
    return this.findOneBy("enabled", { ...address, reroute }, { fields });
  }

  /** The community whose administrators come through this host. */
  findOneByAdminHost(host: string, reroute = false): Community | undefined {
    const { adminHost } = settings.public;
    const base = typeof adminHost === "string" ? hostNameOf(adminHost) : undefined;
    const slug = hostNameOf(host)?.replace(`.${base}`, "");
    return slug ? this.findOneBy("enabled", { slug, reroute }) : undefined;
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    communities: Communities;
  }
}

export const CommunitiesCollection = builder(Communities, COLLECTIONS_NAMES.COMMUNITIES);

export default CommunitiesCollection;
