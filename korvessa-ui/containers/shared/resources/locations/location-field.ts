import type TimeSlot from "korvessa-collections/models/meetings/time-slot";
import { LocationField as Field } from "korvessa-ui/components/shared/form/location-field";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { organizationsMembershipsByPeopleIds } from "korvessa-ui/containers/helpers/organizations/membership/by-people-ids";
import { locationsBySearchData } from "korvessa-ui/containers/helpers/resources/locations/by-search-data";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { branch } from "korvessa-vendor/composers";
import { uniqBy } from "korvessa-vendor/lodash";
import { useMemo } from "korvessa-vendor/react";

type Location = Readonly<{ _id?: string; name?: string | undefined; collectionName?: string }>;

type Invited = Readonly<{
  personId?: string | null | undefined;
  recipientsIds?: readonly string[] | undefined;
}>;

type Reservation = CommunityProps &
  Readonly<{
    includeReservable?: boolean | undefined;
    peopleIds?: readonly string[];
    memberships?: readonly RecordIn<"organizations-memberships">[];
    timeSlot?: Pick<TimeSlot, "timeSlotSetId" | "startsAtInTimeZone" | "endsAtInTimeZone"> | undefined;
  }>;

/** Places that are free and large enough, of the organisations for which the members of the meeting work. */
const termsFor = ({ timeSlot, peopleIds = [], memberships = [] }: Reservation): object => ({
  ...(timeSlot && {
    capacity: peopleIds.length + 1,
    timeSlotSetId: timeSlot.timeSlotSetId,
    startsAt: timeSlot.startsAtInTimeZone.toDate(),
    endsAt: timeSlot.endsAtInTimeZone.toDate(),
  }),
  organizationsIdsRequired: true,
  organizationsIds: memberships.flatMap(({ organizationId }) => organizationId ?? []),
});

function withReservable(): Composer<Readonly<{ locations?: readonly Location[] }>, Reservation>;
function withReservable() {
  return branch(
    ({ includeReservable }: Reservation) => includeReservable === true,
    locationsBySearchData({
      getDefaultTerms: termsFor,
      additionalPropsToWatch: ["timeSlot", "memberships", "peopleIds"],
    })({ filter: { isReservable: true } }),
  );
}

const contains = (field: string, value: string): SearchTerm => ({
  field,
  value,
  comparator: COMPARATOR_OPERATOR.REGEX,
  disjunctive: false,
});

type Choice = Readonly<{
  locations?: readonly Location[];
  /** Where the meeting takes place so far. */
  location?: Location | null | undefined;
  includeReservable?: boolean | undefined;
  disableLocationField?: boolean | undefined;
  onSearchByFields: (searchBy: readonly SearchTerm[]) => void;
}>;

/** Brings the places among which somebody chooses for a private meeting. */
export const locationFieldData = compose(
  currentPersonAware(),
  communityAware(),
  reduxTable({ name: "privateMeetingLocationTable" }),
  searchable(),
  adds("withPeopleIds", ({ recipientsIds, personId }: Invited) => ({
    peopleIds: useMemo(() => [...(recipientsIds ?? []), personId ?? []].flat(), [recipientsIds, personId]),
  })),
  organizationsMembershipsByPeopleIds({ filterProps: ["peopleIds"], propsToWatch: ["peopleIds"] }),
  withReservable(),
  adds("withChoice", (props: Choice) => {
    const { locations = [], location, includeReservable = false, onSearchByFields } = props;
    return {
      enableSearch: includeReservable,
      disabled: props.disableLocationField,
      // A place that somebody has typed is no record to choose.
      locations: uniqBy([...locations, ...(location?.collectionName ? [location] : [])], "_id"),
      onSearch: (text: string) =>
        onSearchByFields([contains("_searchCache.value", text), contains("name", text)]),
    };
  }),
);

export const LocationField = locationFieldData(Field);
