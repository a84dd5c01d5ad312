import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";

export const ButtonSchema = schema({
  label: { type: String, optional: true, max: 100 },
  url: { type: String, optional: true },
  /** Opens the target in a new tab. */
  blank: flag,
  /** The phone app opens the target in the phone's browser. */
  nativeTargetExternal: flag,
  isLink: flag,
});

const buttonSchema = widgetConfigSchema.extend(ButtonSchema);

export default buttonSchema;
