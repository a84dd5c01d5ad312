import { schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";

/** Asks for the days of a community's agenda, or for those of private meetings. */
const getDays = schema({ isPrivate: { type: Boolean, optional: true } }).extend(scopedSchema);

export default getDays;
