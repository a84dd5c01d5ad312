import widgetConfigSchema from "korvessa-schema/models/widget-config";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { headingType } from "korvessa-schema/types/heading";

const upcomingMeetingsSchema = widgetConfigSchema.extend(headingType);

export type UpcomingMeetingsWidgetConfig = DocumentOf<typeof upcomingMeetingsSchema>;

export default upcomingMeetingsSchema;
