/*
 * Builds the collection that ties pages to their paths. `createPageRoute` inserts here a `route`,
 * the page's id and the ids of the sites on which it counts; `changeAddress` rewrites the `route`,
 * and `clearUpAfterPage` removes what belongs to a page. The class adds nothing of its own to the
 * mixins, so none of these steps is started from here.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import PageRoute from "korvessa-collections/models/page-route";
import * as pageRoutesQueries from "korvessa-collections/query-builders/page-routes";
import pageRouteSchema from "korvessa-schema/models/page-route";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Under which addresses pages are found. */
class PageRoutesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.PAGE_ROUTES,
    schema: pageRouteSchema,
    record: PageRoute,
    associations: {
      sites: COLLECTIONS_NAMES.SITES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(pageRoutesQueries),
  persistable,
  emitEvent,
) {}

/**
 * Types only: the entry is merged into the registry's interface and leaves no code behind.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    pageRoutes: PageRoutesCollection;
  }
}

/**
 * The name is the constant that `stored` got above; the two have to stay the same.
 */
const PageRoutes = builder(PageRoutesCollection, COLLECTIONS_NAMES.PAGE_ROUTES);

export default PageRoutes;
