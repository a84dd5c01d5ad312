import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

const flag = { type: Boolean, optional: true, defaultValue: false } as const;

/** An administrator's own markup and style sheet, which reach no further than the widget. */
const customHtmlSchema = widgetConfigSchema.extend(
  schema({ markup: text, stylesheet: text, containsScriptEmbed: flag, sanitizeAnchor: flag }),
);

export default customHtmlSchema;
