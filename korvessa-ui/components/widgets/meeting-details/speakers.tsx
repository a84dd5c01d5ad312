/*
 * Shows the people who give a session or, for a private one, all who take part. findSpeakers does
 * the selection inside a tracker, and the component renders the result, or nothing if it is empty.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { PeopleList } from "korvessa-ui/components/people/people-list";
import type { PeopleListProps } from "korvessa-ui/components/people/people-list";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PRIVATE_MEETING_ROLES_KEYS } from "korvessa-utilities/constants/private-meeting";
import { PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";
import { sortBy } from "korvessa-vendor/lodash";

type Membership = RecordIn<"meetings-memberships">;
type Meeting = RecordIn<"meetings">;

/** Who does more than listen, in the order of the memberships; of a private meeting everybody. */
function findSpeakers(
  meeting: Pick<Meeting, "communityId" | "isPrivate" | "getPeopleProfiles" | "getSpeakersProfiles">,
  memberships: readonly Pick<Membership, "personId">[],
): RecordIn<"people-profiles">[] {
  if (meeting.isPrivate) return meeting.getPeopleProfiles();
  // $ne: true also matches roles that lack the field, so a role is hidden only when marked so.
  // Returning [] from flatMap drops a listener's key in the same pass.
  const keys = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
    .find({ communityId: meeting.communityId, hideOnDetails: { $ne: true } })
    .fetch()
    .flatMap(({ key }) => (OF_LISTENERS.has(key) ? [] : key));
  const peopleIds = memberships.map(({ personId }) => personId);
  // For memberships of p2 and p1 the positions are 0 and 1, so p2 comes first. A profile without a
  // membership gets -1 and precedes them.
  return sortBy(meeting.getSpeakersProfiles(keys), ({ personId }) => peopleIds.indexOf(personId));
}

/**
 * May stand below findSpeakers because that runs during rendering, after the module has been
 * evaluated.
 */
const OF_LISTENERS: ReadonlySet<string> = new Set(PRIVATE_MEETING_ROLES_KEYS);

type Props = Pick<PeopleListProps, "titleAttribute" | "isMobile"> &
  Readonly<{ styleName: StyleName; meeting: Meeting; memberships: readonly Membership[] }>;

export function Speakers({ meeting, memberships, styleName, ...list }: Props) {
  // Must come before the early return, since hooks have to run in the same order on each render.
  const profiles = useTracker(() => findSpeakers(meeting, memberships), [meeting, memberships]);
  if (profiles.length === 0) return null;
  return (
    <div {...styleName("speakers")}>
      <h3 {...styleName("heading")}>{meeting.isPrivate ? "Who takes part" : "Speakers"}</h3>
      <PeopleList
        {...list}
        styleName={styleName}
        profiles={profiles}
        memberships={memberships}
        photoSize={PEOPLE_GALLERY_PHOTO_SIZES.SMALL}
        showMembershipStatus={Boolean(meeting.isPrivate)}
      />
    </div>
  );
}
