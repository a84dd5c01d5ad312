import { MeetingNotesInline } from "korvessa-ui/components/shared/notes/meeting-inline";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";

type Props = Readonly<{ meeting: Readonly<{ _id: string }>; styleName: StyleName }>;

/** What one of the two writes down about their meeting for themselves. */
export const TalkNowMeetingNoteTab = ({ meeting, styleName }: Props) => (
  <>
    <p {...styleName("noteTabHeader")}>Meeting Note:</p>
    <MeetingNotesInline meetingId={meeting._id} styleName={styleName} />
  </>
);

export default TalkNowMeetingNoteTab;
