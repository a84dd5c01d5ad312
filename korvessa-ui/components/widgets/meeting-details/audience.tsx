/*
 * Lists the people of a meeting with their photos, under a heading that counts the registered and
 * the waiting. The memberships passed in serve to find those who merely speak, whose profile ids
 * are then excluded from the search. The search brings the people in steps, and the button at the
 * end moves on to the next one.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Person } from "korvessa-ui/components/person/person";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";
import { useState } from "korvessa-vendor/react";
import { FormattedNumber } from "korvessa-vendor/react-intl";

/** So many people are shown at first, and with each further step. */
const PAGE = 8;

const { MEETINGS_ROLES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

type Meeting = RecordIn<"meetings">;

type Props = Readonly<{
  meeting: Meeting;
  /** Those of the speakers are among them. */
  memberships: readonly RecordIn<"meetings-memberships">[];
  styleName: StyleName;
}>;

/** The profiles of those who only speak: they do not count as registered. */
function findOnlySpeakersIds(
  { _id, communityId }: Meeting,
  memberships: Props["memberships"],
): readonly string[] {
  // A membership with none of these roles marks a mere speaker; one without rolesIds counts as
  // such too.
  const registered = getCollection(MEETINGS_ROLES).findDefaultRolesIds(communityId);
  const peopleIds = memberships
    .filter(
      ({ meetingId, rolesIds = [] }) => meetingId === _id && !rolesIds.some((id) => registered.includes(id)),
    )
    .map(({ personId }) => personId);
  // Memberships name people, while the search excludes profiles, so the ids are translated here.
  // Sorting gives the same list for the same profiles, whatever order they are found in.
  return getCollection(PEOPLE_PROFILES)
    .find({ communityId, personId: { $in: peopleIds } })
    .map((profile) => profile._id)
    .sort();
}

/** Who has joined the session or waits for a seat in it. A keynote has thousands: they come page by page. */
export function Audience({ meeting, memberships, styleName }: Props) {
  // The button sets this to the number of people on show, and is drawn while that number equals
  // skip + PAGE. With skip at 8, 16 people keep the button and 13 remove it, since the last step
  // came back short.
  const [skip, setSkip] = useState(0);
  // The heading takes those who wait off the total: 12 memberships with 3 waiting show 9
  // registered. Where the count is below the number of people listed, that number is used in its
  // place.
  const { communityId, _id: meetingId, membershipsCount = 0, waitListCount = 0 } = meeting;
  const excludeIds = useTracker(() => findOnlySpeakersIds(meeting, memberships), [meeting, memberships]);
  const { dataFetched: people = [] } = useBySearchData({
    collection: PEOPLE_PROFILES,
    subscriptionName: "people/profiles#bySearch",
    getFilterTerms: () => ({ communityId, meetingId, excludeIds }),
    getPaginationTerms: () => ({ skip, limit: PAGE }),
  });
  // Nobody found and nothing fetched yet look alike here, so the heading waits for the first
  // people.
  if (people.length === 0) return null;
  return (
    <div {...styleName("audience")}>
      <h3 {...styleName("heading")}>
        Registered{" "}
        <small>
          <FormattedNumber value={Math.max(membershipsCount, people.length) - waitListCount} />
          {waitListCount > 0 && (
            <>
              , <FormattedNumber value={waitListCount} /> on the wait list
            </>
          )}
        </small>
      </h3>
      <ul>
        {people.map((profile) => (
          <li key={profile._id}>
            <Person
              profile={profile}
              photoUrl={profile.photoUrl()}
              photoSize={PEOPLE_GALLERY_PHOTO_SIZES.XSMALL}
              styleName={styleName}
            />
          </li>
        ))}
      </ul>
      {people.length === skip + PAGE && (
        <button type="button" className="paginate-button" onClick={() => setSkip(people.length)}>
          Show more
        </button>
      )}
    </div>
  );
}
