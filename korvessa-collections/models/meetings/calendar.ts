import { recordOf } from "korvessa-collections/models/record";
import calendarSchema from "korvessa-schema/models/meetings/calendar";

/** The days of a community on which something takes place. */
export default class Calendar extends recordOf(calendarSchema) {}
