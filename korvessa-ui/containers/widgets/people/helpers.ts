/*
 * Finds who takes part in the page's meeting and puts their profiles in order. `meetingsComposer`
 * chains the steps: community and route, then the meeting, then `meetingPeople` with memberships,
 * profiles and roles, and last `inOrder`, which needs all of these and replaces `profiles` by a
 * sorted copy. The transform for the page editor stands apart from that chain and makes its
 * profiles from the sample meeting.
 */
import PeopleProfile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import type { Community } from "korvessa-ui/contexts/community";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { compare } from "korvessa-utilities/common/compare";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SAMPLE_MEETING } from "korvessa-utilities/constants/preview-samples";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { MEETINGS_ROLES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

type Meeting = RecordIn<"meetings">;
type Profile = RecordIn<"people-profiles">;
type Membership = RecordIn<"meetings-memberships">;

/** Who takes part in a meeting, and as what. */
export type MeetingPeople = Readonly<{
  memberships: Membership[];
  profiles: Profile[];
  roles: RecordIn<"meetings-roles">[];
}>;

const meetingPeople = (skipDefault: boolean) =>
  composeWithTracker(
    ({ meeting }: Readonly<{ meeting?: Meeting | undefined }>, onData: OnData<MeetingPeople>) => {
      // Until the meeting is there `onData` is not called, so no empty lists are handed on in its
      // place.
      if (!meeting) return;
      const { communityId } = meeting;
      // `$ne: true` also matches roles that lack the field, so only those expressly hidden are
      // left out.
      const roles = getCollection(MEETINGS_ROLES)
        .find({ communityId, hideOnDetails: { $ne: true } })
        .fetch();
      // Looked up apart from `roles`, because a hidden attendee role would be missing there.
      const usual = getCollection(MEETINGS_ROLES).findOne({ communityId, key: ROLES_KEYS.ATTENDEE })?._id;
      // With `skipDefault` one role besides the attendee's is enough to stay. If the attendee role
      // is "a", then ["a"] and an empty list go, and ["a", "s"] stays. Where the community has no
      // such role, `usual` is undefined and whoever has a role stays.
      const memberships = meeting
        .getMemberships()
        .filter(({ rolesIds = [] }) => !skipDefault || rolesIds.some((id) => id !== usual));
      const peopleIds = memberships.map(({ personId }) => personId);
      // The result does not follow the order of `peopleIds`, and people without a profile are
      // missing from it.
      const profiles = getCollection(PEOPLE_PROFILES)
        .find({ communityId, personId: { $in: peopleIds } })
        .fetch();
      onData(null, { memberships, profiles, roles });
    },
    { propsToWatch: ["meeting"] },
    { composerName: "meetingPeople" },
  );

type Sorted = MeetingPeople &
  Readonly<{ meeting: Meeting; community: Community; widgetConfig: WidgetConfigOf<"People"> }>;

/** By their names, or where the event wants it in the order in which they were entered. */
const inOrder = adds("inOrder", ({ meeting, community, profiles, memberships, widgetConfig }: Sorted) => {
  // Either of the two can ask for the order of entry, so a meeting cannot switch it off once the
  // community has it on.
  const isAsEntered = meeting.displaySpeakersOrderEntered || community.displaySpeakersInOrderEntered;
  // Entry is the time at which the membership was made. For a person with two memberships the
  // later one in the list counts.
  const entered = new Map(memberships.map(({ personId, createdAt }) => [personId, createdAt]));
  const keyOf = ({ personId, lastName }: Profile) => (isAsEntered ? entered.get(personId) : lastName);
  // `toSorted` makes a new array and leaves the given one as it was.
  return {
    profiles: profiles.toSorted((one, other) => compare(keyOf(one), keyOf(other))),
    title: widgetConfig.title,
  };
});

/** Brings the people of the page's meeting; with `skipDefault` only those who do more than attend. */
export const meetingsComposer = ({ skipDefault = false }: Readonly<{ skipDefault?: boolean }> = {}) =>
  compose(communityAware(), withAppRouter(), meetingById(), meetingPeople(skipDefault), inOrder);

/** In the page editor the sample meeting's people stand for them. */
export const meetingPeoplePreviewDataTransform = adds("meetingPeoplePreview", () => ({
  profiles: SAMPLE_MEETING.profiles.map((profile) => new PeopleProfile({ ...profile })),
}));
