import { schema } from "korvessa-platform/schema/schema";

/** A date ("YYYY-MM-DD") and a time of day ("hh:mm A") as a form gives them, without a time zone. */
const dateTime = schema({ date: { type: String, optional: true }, time: { type: String, optional: true } });

export default dateTime;
