import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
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

export type MeetingDetailsWidgetConfig = DocumentOf<typeof meetingDetailsSchema>;

export default meetingDetailsSchema;
