/*
 * The dates and time zone of an event, with the dates also exported as a schema of their own.
 */
import { schema } from "korvessa-platform/schema/schema";
import { timeZone } from "korvessa-schema/types/helpers";
import { dateInterval } from "korvessa-schema/types/helpers/interval";

export const EventDatesSchema = schema(dateInterval());

/** When an event takes place. */
const eventSchema = schema({}).extend(EventDatesSchema).extend(timeZone());

export default eventSchema;
