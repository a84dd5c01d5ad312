/*
 * Offers people by name, searching their profiles while keying the entries by person id. The
 * wrappers at the end supply the data: the community id, the people found, and the profiles that
 * belong to those people. `People` then joins each person with a profile and decides who becomes
 * an entry.
 */
import { EntitySelectComponent } from "korvessa-ui/components/forms/fields/entity-select/entity-select";
import type { EntitySelectProps } from "korvessa-ui/components/forms/fields/entity-select/entity-select";
import { searchable } from "korvessa-ui/composers/redux-select-search/searchable";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { byIds } from "korvessa-ui/containers/helpers/people/by-ids-data";
import { byPeopleIdsData } from "korvessa-ui/containers/helpers/people/profiles/by-people-ids-data";
import profilesBySearch from "korvessa-ui/containers/helpers/profiles/by-search-data";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isApp } from "korvessa-utilities/lib/app/is-app";

type Person = RecordIn<"people">;
type Profile = RecordIn<"people-profiles">;

export type PersonSelectProps = Omit<EntitySelectProps<Person>, "mapOptions"> &
  Readonly<{
    /** How these people take part in the event. */
    profiles?: readonly Profile[] | undefined;
    /** Never offered. */
    excludeIds?: readonly string[] | undefined;
  }>;

/** Members see nobody who is hidden from them, except whom the page is about. */
const isOffered = (profile: Profile | undefined, personId: string, recipientId: unknown): boolean =>
  !isApp || personId === recipientId || Boolean(profile?.membership?.isVisible);

function People({ profiles = [], excludeIds = [], ...rest }: PersonSelectProps) {
  // The person the page is about, taken from the route; `isOffered` lets this one through even
  // when hidden.
  const { recipientId } = useRouteParams();
  // Makes the lookup for each person direct. If a person has several profiles in the list, the
  // last one counts.
  const byPerson = new Map(profiles.map((profile) => [profile.personId, profile]));
  const toEntry = (person: Person) => {
    const profile = byPerson.get(person._id);
    // The name from the profile, with the company, comes first. `||` falls back to the person's
    // own name both when there is no profile and when its name is blank.
    const text = profile?.getFullName({ companyName: true }) || person.getFullName();
    // In the app, a person whose profile is not there counts as hidden, unless it is the
    // recipient. Outside the app only a missing name or `excludeIds` leaves somebody out.
    if (!text || excludeIds.includes(person._id) || !isOffered(profile, person._id, recipientId))
      return undefined;
    return { key: person._id, text };
  };
  // `goneText` stands before the spread, so callers can replace it; `mapOptions` stands after it,
  // so the rules above hold whatever is passed in.
  return <EntitySelectComponent goneText="Unknown person" {...rest} mapOptions={toEntry} />;
}

/**
 * A `communityId` from the parent wins; null or undefined falls back to the one in the store's
 * auth state.
 */
type Needed = Readonly<{ communityId?: string | null | undefined }>;

/** Chooses people of the event, by their names. */
export const PersonSelect = compose(
  withReduxConnect(({ auth }: StoreState, { communityId }: Needed) => ({
    communityId: communityId ?? auth.get("communityId"),
  })),
  searchable({
    byIds,
    bySearch: profilesBySearch,
    collection: COLLECTIONS_NAMES.PEOPLE,
    searchCollection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    // The search finds profiles, but the entries are keyed by person, so each hit is turned into
    // its `personId`.
    idTransformer: ({ personId }) => personId,
    excludeBlank: ["firstName"],
  }),
  byPeopleIdsData({
    // Profiles are asked for by the people found, so `foundEntities` must be among the props here.
    // `propsToWatch` names the same prop that this filter reads; the two have to change together.
    filterBy: ({ foundEntities }: Readonly<{ foundEntities: readonly Person[] }>) => ({
      peopleIds: foundEntities.map(({ _id }) => _id),
    }),
    propsToWatch: ["foundEntities"],
  }),
)(People);
