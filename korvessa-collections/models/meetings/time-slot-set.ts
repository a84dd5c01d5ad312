import { recordOf } from "korvessa-collections/models/record";
import { timeSlotSet } from "korvessa-schema/models/meetings/time-slot-set";

/** A stretch of time that is cut into slots for private meetings. */
export default class TimeSlotSet extends recordOf(timeSlotSet) {}
