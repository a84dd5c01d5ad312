import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";

/** The people of the meeting that the page shows, under a title. */
const peopleSchema = widgetConfigSchema.extend(schema({ title: { type: String, optional: true } }));

export default peopleSchema;
