import { schema } from "korvessa-platform/schema/schema";

/** Which of the organization's events a feed imports. */
export const microsoftSettings = schema({ selectedEvent: String });
