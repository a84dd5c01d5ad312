import { publication } from "korvessa-api/publications/publication";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LEADS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** The people who have shown interest in a booth, with what its list tells of them. */
publication("leads#bySearch", ({ find }) => {
  const leads = find(LEADS, "search");
  return [leads, find(PEOPLE_PROFILES, "peopleIds", { peopleIds: leads.values("personId") })];
});

/** What a booth knows of the person with whom its staff is in a call. */
publication("leads#talkNowLead", ({ terms, find }) => {
  const { organizationId, staffAssignedTo } = terms;
  const personId = textOf(terms, "personId");
  return personId && find(LEADS, "search", { organizationId, staffAssignedTo, peopleIds: [personId] });
});
