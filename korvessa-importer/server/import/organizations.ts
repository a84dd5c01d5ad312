/*
 * Brings one row of a list into a booth: its own fields, its labels and texts, and then the people
 * who work there. findOrganization looks for the booth within the community, and
 * importOrganization changes the one it is given or adds a new one. The staff come last, since
 * they hang on an organizationId that a new booth gets only by being saved. What the last import
 * brought runs through all steps as "before", and each part hands back the lists that belong to it
 * for the outcome.
 */
import type OrganizationProfile from "korvessa-collections/models/organizations/profile";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { STAFF } from "korvessa-importer/server/import/fields";
import type { Memory, News } from "korvessa-importer/server/import/last-import";
import { compareList, namedElsewhere, textsAfter } from "korvessa-importer/server/import/lists";
import type { Member } from "korvessa-importer/server/import/people-finder";
import { labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { type Finder, findFree, findMeant, isFreeAndAlike } from "korvessa-importer/server/import/whom";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { ORGANIZATIONS, ORGANIZATIONS_MEMBERSHIPS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } =
  COLLECTIONS_NAMES;

/**
 * Each search of the finder goes through here, so a removed booth or one of another community is
 * not found, even by its own _id.
 */
const findHere = (
  selector: object,
  { community: { _id: communityId } }: ImportContext,
): readonly OrganizationProfile[] =>
  getCollection(ORGANIZATIONS_PROFILES)
    .find({ ...selector, communityId, removedAt: null })
    .fetch();

const FINDER: Finder<OrganizationProfile> = {
  get: (_id, context) => findHere({ _id }, context)[0],
  withId: (id, context) => findHere({ "membership.externalId": id }, context),
  called: (row, context) => {
    const name = nameIn(row, "name");
    // A row without a name searches for nothing: findFree then gets an empty list, not all booths
    // of the community.
    return findFree(row, name ? findHere({ name }, context) : [], context);
  },
  canMean: () => true,
  canMeanById: isFreeAndAlike,
};

/** The booth that a row means, if it is there. */
export const findOrganization = (row: Row, context: ImportContext): OrganizationProfile | undefined =>
  findMeant(row, FINDER, context);

/** Nobody works for two booths. Whoever comes from another one may have been the last there who could open its leads. */
function noteFormerBooth(
  { personId, name }: Member,
  { communityId, organizationId }: Readonly<{ communityId: string; organizationId: string }>,
): string[] {
  // A person without a profile here has no former booth, and so gets no note.
  const { staffOrganizationId: former } =
    getCollection(PEOPLE_PROFILES).findOne({ communityId, personId }) ?? {};
  const booth =
    former && former !== organizationId
      ? getCollection(ORGANIZATIONS_PROFILES).findOne({ communityId, organizationId: former })
      : undefined;
  return booth
    ? [
        `${name} works here now, and no longer for ${booth.name}, whose leads they cannot open any more. Nobody works for two booths: if both name them, name somebody else for one`,
      ]
    : [];
}

/** Brings the staff of a booth. Who helps there besides, the outside system need not know. */
function bringStaff(
  names: readonly string[] | undefined,
  organizationId: string | undefined,
  before: Memory,
  { community: { _id: communityId }, people }: ImportContext,
): Pick<Outcome, "lists" | "moves" | "notes"> {
  // No names at all leave the staff as they are. An empty list is something else: it goes on to
  // the comparison.
  if (!organizationId || !names) return {};
  const list = `people.${STAFF}`;
  const last = before.lists[list] ?? [];
  const elsewhere = namedElsewhere(before, list);
  // In a Map the later entry wins, so what this list brought last goes before what others say:
  // with "Ann" as p1 elsewhere and as p2 in the last import, "Ann" means p2.
  const meant = new Map([...elsewhere, ...last].map(([name, id]) => [name, id]));
  const staff = getCollection(ORGANIZATIONS_MEMBERSHIPS);
  const present = new Set(staff.getPeopleIds({ communityId, organizationId }));
  const now = names.flatMap((name) => {
    const known = people.get(meant.get(name) ?? "") ?? people.find(name);
    // Whom a colleague has added in the app gets nothing by the list that could wait for them.
    const member = known && present.has(known.personId) ? known : people.findOwner(name, known);
    return member ? { name, id: member.id } : [];
  });
  // The remembered entries hold the ids of members, but "present" holds personIds, so an id has to
  // be translated before it is looked up.
  const isHere = (id: string): boolean => present.has(people.get(id)?.personId ?? "");
  const { came, gone, entries } = compareList(last, elsewhere, now, isHere);
  const membersOf = (ids: readonly string[]): readonly Member[] => ids.flatMap((id) => people.get(id) ?? []);
  // Who is gone from the list and has already left the booth is neither removed again nor told as
  // a move.
  const [coming, going] = [membersOf(came), membersOf(gone.filter(isHere))];
  const idsOf = (members: readonly Member[]): string[] => members.map(({ personId }) => personId);
  // This has to come before addMembers, so that the profiles are read as they were before this
  // change.
  const notes = coming.flatMap((member) => noteFormerBooth(member, { communityId, organizationId }));
  if (going.length > 0) staff.removeMemberships(communityId, organizationId, idsOf(going));
  if (coming.length > 0)
    staff.addMembers({ communityId, organizationId, peopleIds: idsOf(coming), isByOrganizers: true });
  const namesOf = (members: readonly Member[]): string[] => members.map(({ name }) => name);
  const isNews = coming.length + going.length > 0;
  // The entries are handed back even if nobody came or went; only the moves stay empty then.
  return {
    lists: { [list]: entries },
    moves: isNews ? [{ list, came: namesOf(coming), went: namesOf(going) }] : [],
    notes,
  };
}

export function importOrganization(
  { row, cleared, before }: News,
  existing: OrganizationProfile | undefined,
  context: ImportContext,
): Outcome {
  // These two are stored under other names, as picture and locationId, so they must not slip
  // through with the other fields.
  const { photo, location, ...fields } = row.fields;
  if (!existing && !fields["name"]) throw new ImporterError("No Name", "A new organisation needs a name");
  const { _id: communityId, accountId } = context.community;
  const labels = labelsAfter(row, { present: existing?.labelsIds, before }, context);
  const texts = textsAfter(row.lists, existing, before, context);
  const all = {
    ...fields,
    ...(location !== undefined && { locationId: context.locationId(location) }),
    ...(typeof photo === "string" && { picture: { url: photo } }),
    ...labels.fields,
    ...texts.fields,
  };
  // The organization goes in first, since its profile needs the id. It gets four of the fields,
  // while the profile gets the whole document.
  const add = (document: Fields): string => {
    const { name, description, membership } = document;
    const organizationId = getCollection(ORGANIZATIONS).insert({ accountId, name, description, membership });
    return getCollection(ORGANIZATIONS_PROFILES).insert({ ...document, organizationId, communityId });
  };
  const saved = context.save(all, existing, add, cleared);
  // Saving tells the id of the profile, not that of the organization, so for a new booth it is
  // read back from there.
  const organizationId =
    existing?.organizationId ?? getCollection(ORGANIZATIONS_PROFILES).findOne(saved.id)?.organizationId;
  const { lists, moves = [], notes = [] } = bringStaff(row.people[STAFF], organizationId, before, context);
  // A row can change the staff alone: if saving says "ignored" and one person came, moves has one
  // entry and the booth counts as "updated".
  return {
    ...saved,
    how: saved.how === "ignored" && moves.length > 0 ? "updated" : saved.how,
    lists: { ...labels.lists, ...texts.lists, ...lists },
    moves: [...labels.moves, ...moves],
    notes: [...(saved.notes ?? []), ...notes],
  };
}
