import { schema } from "korvessa-schema/schema";

/** Which column fills which field. */
const fieldMappingsSchema = schema({ mappings: { type: Object, optional: true } });

export default fieldMappingsSchema;
