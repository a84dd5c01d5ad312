import { recordOf } from "korvessa-collections/models/record";
import { MetricSchema } from "korvessa-schema/models/metric";

/** A figure about a community, or one for each of many items. */
export class Metric extends recordOf(MetricSchema) {}
