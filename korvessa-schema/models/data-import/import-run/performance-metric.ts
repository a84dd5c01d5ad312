import { schema } from "korvessa-platform/schema/schema";

/** How long a step of a run took, in milliseconds. */
const performanceMetricSchema = schema({ description: String, duration: Number });

export default performanceMetricSchema;
