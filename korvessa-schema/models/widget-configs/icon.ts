/*
 * Adds an icon and a route, both optional, to the common widget settings. The pair is also
 * exported without those settings.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import route from "korvessa-schema/types/route";

export const IconSchema = schema({
  icon: { type: String, optional: true },
  route: { type: route, optional: true },
});

const iconSchema = widgetConfigSchema.extend(IconSchema);

export default iconSchema;
