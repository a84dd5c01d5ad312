/*
 * Answers questions about organisations at an event: who they are, what they present there, where
 * their booth is and who belongs to them. Booths are reached through the `locationId` of a
 * profile, and staff through their memberships. Linked documents are read through the same `Ask`
 * as the first ones, so the reader's rights apply to them too.
 */
import { publication, type Ask } from "korvessa-api/publications/publication";
import { idsIn } from "korvessa-api/publications/terms";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const {
  ORGANIZATIONS,
  ORGANIZATIONS_MEMBERSHIPS,
  ORGANIZATIONS_PROFILES,
  ORGANIZATIONS_PROFILES_SEARCH,
  PEOPLE_PROFILES,
  RESOURCES_LOCATIONS,
} = COLLECTIONS_NAMES;

/** Organisations with what they are in this event, and where. */
function withProfiles({ select }: Ask, ids: readonly string[]) {
  // Read first, since the locations are looked up by the `locationId` values in it.
  const profiles = select(ORGANIZATIONS_PROFILES, { organizationId: { $in: ids } });
  return [
    select(ORGANIZATIONS, { _id: { $in: ids } }),
    profiles,
    select(RESOURCES_LOCATIONS, { _id: { $in: profiles.values("locationId") } }),
  ];
}

publication("organizations/organizations#byId", (ask) => withProfiles(ask, [textOf(ask.terms, "id") ?? ""]));
publication("organizations/organizations#byIds", (ask) => withProfiles(ask, idsIn(ask.terms, "ids")));

publication("organizations/profiles#byOrganizationId", ({ find }) =>
  find(ORGANIZATIONS_PROFILES, "organizationId"),
);
/** A list of organisations. Their cards name their booths. */
publication("organizations/profiles#bySearch", ({ find, selectWith }) => {
  const profiles = find(ORGANIZATIONS_PROFILES, "search");
  // The profiles go out under the name of the search collection, the booths under their own.
  return [
    ...profiles.published(ORGANIZATIONS_PROFILES_SEARCH),
    ...selectWith([profiles], "locationId", RESOURCES_LOCATIONS, "_id"),
  ];
});

/** Who belongs to an organisation, and whether they are at its booth just now. */
publication("organizations/memberships#byOrganizationId", ({ find, selectWith }) => {
  const staff = find(ORGANIZATIONS_MEMBERSHIPS, "organizationId");
  // Follows the staff's profiles without running the publication again when one changes.
  return [staff, selectWith([staff], "personId", PEOPLE_PROFILES)];
});
publication("organizations/memberships#byPeopleIds", ({ find }) =>
  find(ORGANIZATIONS_MEMBERSHIPS, "peopleIds"),
);
