import { schema } from "korvessa-platform/schema/schema";

/** Which stored values an import may replace. */
const overwriteSettingsSchema = schema({ settings: { type: Object, optional: true } });

export default overwriteSettingsSchema;
