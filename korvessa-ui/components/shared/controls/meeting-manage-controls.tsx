/*
 * Draws the link from a meeting to its settings. Two composers are handed to withDataByContext,
 * one supplying a sample meeting and one the real thing, and the component beneath treats both
 * alike. Only the meeting's id is used.
 */
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { adds } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { SAMPLE_MEETING } from "korvessa-utilities/constants/preview-samples";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { branch } from "korvessa-vendor/composers";

type Meeting = Pick<RecordIn<"meetings">, "_id">;
type Given = RouteProps & Readonly<{ meeting?: Meeting | undefined }>;

/**
 * The typed signature covers an implementation that answers unknown, so the promised properties
 * have to be kept true by hand.
 */
function bringMeeting(): Composer<Readonly<{ meeting?: Meeting | undefined }>, Given>;
function bringMeeting(): unknown {
  // A meeting given by the parent is used as it is; the lookup is composed in only when there is
  // none.
  return branch(({ meeting }: Given) => !meeting, meetingById());
}

/** Leads to where a meeting's host looks after its materials and its people. */
export const MeetingManageControls = withDataByContext(
  adds("withSample", () => ({ meeting: SAMPLE_MEETING })),
  bringMeeting(),
)(function MeetingManageControls({
  meeting,
  ...looks
}: ControlLooks & Readonly<{ meeting?: Meeting | undefined }>) {
  // The lookup may leave the meeting undefined, and the address below needs its _id.
  if (!meeting) return null;
  const to = isAdmin ? undefined : getUrl("MEETING_SETTINGS", { meetingId: meeting._id });
  return (
    <ControlLink {...looks} icon="fal fa-cog" to={to}>
      Manage
    </ControlLink>
  );
});
