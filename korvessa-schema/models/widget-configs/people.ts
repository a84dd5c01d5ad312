import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";

/** The people of the meeting that the page shows, under a title. */
const peopleSchema = widgetConfigSchema.extend(schema({ title: { type: String, optional: true } }));

export type PeopleWidgetConfig = DocumentOf<typeof peopleSchema>;

export default peopleSchema;
