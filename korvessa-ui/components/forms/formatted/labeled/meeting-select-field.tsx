/*
 * Puts a meeting picker in a form label and hands it the form's value and onChange under the names
 * meetingId and setMeetingId.
 */
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { MeetingSelect as MeetingSelectField } from "korvessa-ui/components/meetings/meeting-select";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The picker's own two names are taken out, so callers cannot pass them beside value and onChange.
 */
type Props = Omit<ComponentProps<typeof MeetingSelectField>, "meetingId" | "setMeetingId"> &
  Readonly<{ value?: string | null; onChange?: (meetingId: string | null) => void }>;

export const MeetingSelect = adapter<Props>(({ label, input, className }) => (
  <Label {...label} className={className}>
    <MeetingSelectField {...input} setMeetingId={input.onChange} meetingId={input.value} />
  </Label>
));
