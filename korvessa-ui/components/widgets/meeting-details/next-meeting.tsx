import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { meetingsByMembershipUpcoming } from "korvessa-ui/containers/helpers/meetings/by-membership-upcoming";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Props = Readonly<{ styleName: StyleName; meetings?: readonly (RecordIn<"meetings"> & Prepared)[] }>;

/** Where the member goes next. */
export const NextMeeting = compose(
  adds("withOne", () => ({ limit: 1 })),
  meetingsByMembershipUpcoming(),
  prepareData,
)(function NextMeeting({ meetings: [next] = [], styleName }: Props) {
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
