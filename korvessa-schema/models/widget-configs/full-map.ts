import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { Id, schema } from "korvessa-platform/schema/schema";

/** All maps of the event, one at a time. */
const fullMapSchema = widgetConfigSchema.extend(schema({ defaultMapId: { ...Id, optional: true } }));

export default fullMapSchema;
