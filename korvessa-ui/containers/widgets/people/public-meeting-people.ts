/*
 * Feeds the same people list with the same transform as for private meetings, but passes
 * skipDefault to meetingsComposer. The people widget imports the default export lazily.
 */
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import {
  meetingPeoplePreviewDataTransform,
  meetingsComposer,
} from "korvessa-ui/containers/widgets/people/helpers";
import { PeopleBaseData } from "korvessa-ui/containers/widgets/people/people-base";

/** Who does more at a public meeting than listen. */
export const PublicMeetingPeopleData = withDataByContext(
  meetingPeoplePreviewDataTransform,
  meetingsComposer({ skipDefault: true }),
)(PeopleBaseData);

export default PublicMeetingPeopleData;
