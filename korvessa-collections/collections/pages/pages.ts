import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Page from "korvessa-collections/models/page";
import * as pagesQueries from "korvessa-collections/query-builders/pages";
import pageSchema from "korvessa-schema/models/page";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The pages of a community's sites. */
class PagesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.PAGES,
    schema: pageSchema,
    record: Page,
    associations: {
      roles: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      site: COLLECTIONS_NAMES.SITES,
      content: COLLECTIONS_NAMES.WIDGET_CONFIGS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(pagesQueries),
  persistable,
  emitEvent,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    pages: PagesCollection;
  }
}

export const Pages = builder(PagesCollection, COLLECTIONS_NAMES.PAGES);

export default Pages;
