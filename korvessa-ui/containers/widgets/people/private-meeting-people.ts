/*
 * Feeds the shared people list through the meeting helpers, calling meetingsComposer without
 * options. The default export is what the lazy import in the people widget takes.
 */
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import {
  meetingPeoplePreviewDataTransform,
  meetingsComposer,
} from "korvessa-ui/containers/widgets/people/helpers";
import { PeopleBaseData } from "korvessa-ui/containers/widgets/people/people-base";

/** All who are invited to a private meeting. */
export const PrivateMeetingPeopleData = withDataByContext(
  meetingPeoplePreviewDataTransform,
  meetingsComposer(),
)(PeopleBaseData);

export default PrivateMeetingPeopleData;
