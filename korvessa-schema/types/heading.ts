import { schema } from "korvessa-platform/schema/schema";

/** The heading above a widget; without one the widget shows its own. */
export const headingType = schema({ heading: { type: String, optional: true } });
