import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { Id, schema } from "korvessa-platform/schema/schema";

/** One custom attribute of the meeting, organization or person that the page shows. */
const attributeSchema = widgetConfigSchema.extend(
  schema({
    attributeId: { ...Id, optional: true },
    displayTitle: { type: Boolean, optional: true, defaultValue: true },
    /** Shows links as buttons. */
    displayAsButton: { type: Boolean, optional: true },
  }),
);

export default attributeSchema;
