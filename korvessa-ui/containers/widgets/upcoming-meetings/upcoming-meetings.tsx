/*
 * Feeds the view of a person's upcoming meetings. After the widget's configuration and the current
 * person, `withDataByContext` chooses between two sources: fixed samples, or the meetings found by
 * membership and then prepared for the view. The attributes of people and of meetings are added
 * last, whichever source was taken.
 */
import Meeting from "korvessa-collections/models/meetings/meeting";
import UpcomingMeetingsWidget from "korvessa-ui/components/widgets/upcoming-meetings/upcoming-meetings";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { meetingsByMembershipUpcoming } from "korvessa-ui/containers/helpers/meetings/by-membership-upcoming";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import attributesData from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SAMPLE_ATTENDEE } from "korvessa-utilities/constants/preview-samples";

/**
 * Both sources have to fill the same props. The samples are therefore made into `Meeting` models,
 * and their count of further meetings is 0, as the list holds all of them. The current person is
 * added before the source, so that the query can use it.
 */
export default compose(
  widget("UpcomingMeetings"),
  currentPersonAware(),
  withDataByContext(
    adds("withSamples", () => ({
      meetings: SAMPLE_ATTENDEE.meetings.map((sample) => new Meeting(sample)),
      extraMeetingsCount: 0,
    })),
    compose(meetingsByMembershipUpcoming(), prepareData),
  ),
  // The cards name speakers with the event's own fields for people. Those of meetings take the property after them.
  attributesByCollectionName({ collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES }),
  attributesData({ collectionName: COLLECTIONS_NAMES.MEETINGS, ignoreLabels: true }),
)(UpcomingMeetingsWidget);
