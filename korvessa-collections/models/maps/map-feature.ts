import { collectedRecordOf } from "korvessa-collections/models/record";
import { MapFeatureSchema } from "korvessa-schema/models/map/map-feature";

/** A room or booth as it is marked on a map. */
export class MapFeatureModel extends collectedRecordOf(MapFeatureSchema) {}
