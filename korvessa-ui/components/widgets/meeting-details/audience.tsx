import { Person } from "korvessa-ui/components/person/person";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";
import { useState } from "korvessa-vendor/react";

/** So many people are shown at first, and with each further step. */
const PAGE = 8;

type Props = Readonly<{ meeting: RecordIn<"meetings">; styleName: StyleName }>;

/** Who has joined the session or waits for a seat in it. A keynote has thousands: they come page by page. */
export function Audience({ meeting, styleName }: Props) {
  const [skip, setSkip] = useState(0);
  const { communityId, _id: meetingId, membershipsCount = 0 } = meeting;
  const { dataFetched: people = [] } = useBySearchData({
    collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    subscriptionName: "people/profiles#bySearch",
    getFilterTerms: () => ({ communityId, meetingId }),
    getPaginationTerms: () => ({ skip, limit: PAGE }),
  });
  if (people.length === 0) return null;
  return (
    <div {...styleName("audience")}>
      <h3 {...styleName("heading")}>
        Registered <small>{Math.max(membershipsCount, people.length)}</small>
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
