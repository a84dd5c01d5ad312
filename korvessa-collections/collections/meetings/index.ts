export { default as Calendars } from "korvessa-collections/collections/meetings/calendars";
export {
  Meetings as default,
  Meetings,
  MeetingsSearch,
} from "korvessa-collections/collections/meetings/meetings";
export { default as Memberships } from "korvessa-collections/collections/meetings/memberships/memberships";
export { default as Roles } from "korvessa-collections/collections/meetings/roles/roles";
export { default as TimeSlotSets } from "korvessa-collections/collections/meetings/time-slot-sets";
