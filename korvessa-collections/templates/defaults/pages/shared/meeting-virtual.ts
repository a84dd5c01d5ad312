import { MeetingDetails } from "korvessa-collections/obj-factories/widget-configs/defaults/plain";
import { headerRow, inStyle, styledContentOf } from "korvessa-collections/templates/defaults/pages/content";

export const TopGroup = headerRow("Top Group");

/** A meeting with all that belongs to it. */
export const MeetingDetailVirtual = styledContentOf(
  TopGroup,
  inStyle(MeetingDetails, { marginLeft: "15px", marginRight: "15px" }),
);
