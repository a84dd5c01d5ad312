/*
 * Extends the common widget configuration with nothing but a heading type.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { headingType } from "korvessa-schema/types/heading";

const upcomingMeetingsSchema = widgetConfigSchema.extend(headingType);

export default upcomingMeetingsSchema;
