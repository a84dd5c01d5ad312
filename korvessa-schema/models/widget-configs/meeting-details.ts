/*
 * Extends the common widget configuration with three flags and an optional attribute id, so a
 * configuration that sets none of them is still complete.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { Id, schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";

const meetingDetailsSchema = widgetConfigSchema.extend(
  schema({
    /** A custom attribute that stands among the details. */
    attributeId: { ...Id, optional: true },
    disableChat: flag,
    disablePeople: flag,
    disablePoll: flag,
  }),
);

export default meetingDetailsSchema;
