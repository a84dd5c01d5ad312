import { type Ask, publication } from "korvessa-api/publications/publication";
import type { Found } from "korvessa-api/utils/access/readable";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LEADS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** Whom a lead names: themselves, and of the staff who looks after them, has written about them, or has met them. */
const NAMED = ["personId", "staffAssignedTo", "notes.personId", "staffMet.staffPeopleIds"];

const withPeople = (leads: Found, { find }: Ask): readonly Found[] => {
  const peopleIds = [...new Set(NAMED.flatMap((field) => leads.values(field)))].toSorted();
  return [leads, ...(peopleIds.length > 0 ? [find(PEOPLE_PROFILES, "peopleIds", { peopleIds })] : [])];
};

/** The people who have shown interest in a booth, with what its list tells of them. */
publication("leads#bySearch", (ask) => withPeople(ask.find(LEADS, "search"), ask));

publication("leads#byId", (ask) => textOf(ask.terms, "id") && withPeople(ask.find(LEADS, "id"), ask));

/** What a booth knows of the person with whom its staff is in a call. */
publication("leads#talkNowLead", ({ terms, find }) => {
  const { organizationId, staffAssignedTo } = terms;
  const personId = textOf(terms, "personId");
  return personId && find(LEADS, "search", { organizationId, staffAssignedTo, peopleIds: [personId] });
});
