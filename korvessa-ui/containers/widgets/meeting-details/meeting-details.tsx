/*
 * Decides from the meetingId in the route what is rendered. A value that fails the id pattern goes
 * straight to the widget for a missing session, without any data composer being mounted. Anything
 * else goes to the composed details, where the meeting is loaded first and the labels and files
 * are added after it.
 */
import Meeting from "korvessa-collections/models/meetings/meeting";
import { MeetingDetailsWidget, NoSessionWidget } from "korvessa-ui/components/widgets/meeting-details";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { forMeetingAndPersonData } from "korvessa-ui/containers/helpers/meetings/memberships";
import attributesWithLabels from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SAMPLE_MEETING } from "korvessa-utilities/constants/preview-samples";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/**
 * The two arguments of withDataByContext are alternative sources of the meeting: one builds it
 * from a constant sample, the other loads the meeting and then the data for meeting and person.
 */
const Details = compose(
  widget("MeetingDetails"),
  communityAware({ callerName: "MeetingDetails" }),
  currentPersonAware(),
  withDataByContext(
    adds("withSample", () => ({ meeting: new Meeting(SAMPLE_MEETING) })),
    compose(meetingById(), forMeetingAndPersonData()),
  ),
  attributesWithLabels({ collectionName: COLLECTIONS_NAMES.MEETINGS }),
  fileListComposer,
)(MeetingDetailsWidget);

const Missing = widget("MeetingDetails")(NoSessionWidget);

/**
 * The session of the page's address. The composers would go on showing the last one until the next has arrived, and would
 * wait for ever for something that cannot be the id of one.
 */
const MeetingDetails = (props: WidgetPlace) => {
  const meetingId = props.routeParams?.["meetingId"];
  // An absent meetingId is no error here: the test is skipped and Details renders without a key.
  // "abc" fails the pattern and gives Missing. Going from one valid id to another changes the key,
  // so React mounts Details afresh and no state is carried over.
  return meetingId && !RegEx.Id.test(meetingId) ? (
    <Missing {...props} />
  ) : (
    <Details key={meetingId} {...props} />
  );
};

export default MeetingDetails;
