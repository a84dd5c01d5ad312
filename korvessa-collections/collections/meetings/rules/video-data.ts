import { type MeetingChange, refuse } from "korvessa-collections/collections/meetings/rules/meeting-change";

/** Only the code that speaks with the video service says where a meeting is held there. */
export function checkVideoData({ fields, isUpdatingVideo }: MeetingChange): void {
  const isTouched = fields.some((field) => field.split(".")[0] === "externalWebinar");
  if (isTouched && !isUpdatingVideo) refuse("Not allowed to change zoom data");
}
