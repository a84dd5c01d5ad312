import { recordOf } from "korvessa-collections/models/record";
import { MapSchema } from "korvessa-schema/models/map/map";

/** A picture of the venue on which rooms and booths are marked. */
export class MapModel extends recordOf(MapSchema) {}
