import { schema } from "korvessa-platform/schema/schema";

/** Which column fills which field. */
const fieldMappingsSchema = schema({ mappings: { type: Object, optional: true } });

export default fieldMappingsSchema;
