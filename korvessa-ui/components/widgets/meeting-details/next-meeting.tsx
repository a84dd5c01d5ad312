import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { meetingsByMembershipUpcoming } from "korvessa-ui/containers/helpers/meetings/by-membership-upcoming";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Props = Readonly<{
  /** The session on whose page this stands. */
  here: string;
  styleName: StyleName;
  meetings?: readonly (RecordIn<"meetings"> & Prepared)[];
}>;

/** Where the member goes next. A call that has just ended counts as coming until its minute is over. */
export const NextMeeting = compose(
  adds("withOneMore", () => ({ limit: 2 })),
  meetingsByMembershipUpcoming(),
  prepareData,
)(function NextMeeting({ meetings = [], here, styleName }: Props) {
  const next = meetings.find(({ _id }) => _id !== here);
  if (!next) return null;
  return (
    <div className="webinar-status-meeting-card">
      <div className="webinar-status-meeting-card-label">This is the next item on your agenda:</div>
      <ul className="next-meeting">
        <MeetingCardItem item={next} styleName={styleName} showDay />
      </ul>
    </div>
  );
});
