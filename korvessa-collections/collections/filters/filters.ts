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
import { Filter } from "korvessa-collections/models/filter";
import * as filtersQueries from "korvessa-collections/query-builders/filters";
import filterSchema from "korvessa-schema/models/filters";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Filters that administrators have saved for lists, audiences and the game. */
class FiltersCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.FILTERS,
    schema: filterSchema,
    record: Filter,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(filtersQueries),
  persistable,
  emitEvent,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    filters: FiltersCollection;
  }
}

export const Filters = builder(FiltersCollection, COLLECTIONS_NAMES.FILTERS);

export default Filters;
