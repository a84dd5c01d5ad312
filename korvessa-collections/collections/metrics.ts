/*
 * Puts the metrics collection together from a stored base, which brings the name, schema and
 * record class, and a row of mixins that add the shared behaviour. The class has no members of its
 * own; what is particular to metrics comes in through the schema, the record and the query
 * builders handed to queryable2.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import { Metric } from "korvessa-collections/models/metric";
import * as metricsQueries from "korvessa-collections/query-builders/metrics";
import { MetricSchema } from "korvessa-schema/models/metric";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Figures about a community that are worked out from time to time. */
class MetricsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.METRICS,
    schema: MetricSchema,
    record: Metric,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  persistable,
  queryable2(metricsQueries),
  removable,
) {}

/**
 * Merges into the registry's interface, so that the key metrics is typed as this collection.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    metrics: MetricsCollection;
  }
}

/**
 * The class itself is not exported, so other modules reach the collection through this value or
 * the registry.
 */
export const Metrics = builder(MetricsCollection, COLLECTIONS_NAMES.METRICS);
