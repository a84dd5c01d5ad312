import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";

const embedVideoSchema = widgetConfigSchema.extend(
  schema({
    videoURL: { type: String, optional: true },
    /** What the player gets when it shows several videos. */
    videos: { type: Array, optional: true },
    "videos.$": { type: Object, blackbox: true },
  }),
);

export default embedVideoSchema;
