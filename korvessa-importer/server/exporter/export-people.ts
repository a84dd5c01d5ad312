/*
 * Writes a community's people as lines of CSV, a header first and then one line for each person.
 * The order of people is fixed at the start by a list of ids alone; their records are then read in
 * batches, so that not all are held at once. Columns, mappers and sessions are prepared once for
 * the whole export. Header and rows go through the same columns and attributes in the same order,
 * which is all that keeps a value under its title.
 */
import { toCell } from "korvessa-utilities/common/csv";
import type Community from "korvessa-collections/models/communities/community";
import {
  emailMapper,
  getAttributeFieldMapper,
  getAttributeFields,
  getHeader,
  getPeople,
  getProfiles,
  getUsers,
  joinMarked,
  transformPeopleMapperValue,
  type ValueReader,
} from "korvessa-importer/server/exporter/common";
import { FIELD_SEPARATOR, LINE_SEPARATOR } from "korvessa-importer/server/exporter/constants";
import {
  findAttendanceColumns,
  PEOPLE_COLUMNS,
  PEOPLE_CUSTOM_FIELDS_MAPPER,
  SESSIONS_ATTENDED,
} from "korvessa-importer/server/exporter/mappers";
import { getCollection } from "korvessa-platform/collection/registry";
import { othersTurn } from "korvessa-platform/turns";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { chunk, groupBy } from "korvessa-vendor/lodash";

const { MEETINGS, MEETINGS_MEMBERSHIPS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** So many people are read at once, between the turns of others. */
const AT_ONCE = 50;

const EMAIL = "email";

/**
 * Joins without quoting, so cells must have been through toCell or getHeader before.
 */
const toLine = (cells: readonly string[]): string => cells.join(FIELD_SEPARATOR) + LINE_SEPARATOR;

/**
 * The people of a community as CSV, piece by piece: who they are, then what the community has added, in its order. An
 * import reads the same text again.
 */
export async function* exportPeople(community: Community): AsyncGenerator<string> {
  const { _id: communityId } = community;
  const attributes = getAttributeFields({ communityId, collectionName: PEOPLE_PROFILES });
  const readers = getAttributeFieldMapper(attributes, communityId, PEOPLE_PROFILES, joinMarked);
  const columns = [...PEOPLE_COLUMNS, ...findAttendanceColumns(community)];
  yield toLine(getHeader([...columns, ...attributes]));

  const { table } = getCollection(PEOPLE_PROFILES);
  const found = table.find({
    selector: { communityId, removedAt: null },
    sort: { lastName: 1, firstName: 1 },
    fields: { personId: 1 },
  });
  // Stands in the order of the columns, as it is read by index below. A column without a mapper,
  // such as the sessions attended, gets a reader that answers nothing; its value comes from known.
  const shared: ValueReader[] = columns.map(
    ({ field }) =>
      transformPeopleMapperValue(PEOPLE_CUSTOM_FIELDS_MAPPER[field], community) ?? (() => undefined),
  );
  const present = { communityId, isPrivate: { $ne: true }, canceledAt: null, removedAt: null };
  const sessions = getCollection(MEETINGS)
    .find(present, { sort: { startsAt: 1 }, fields: { name: 1 } })
    .fetch();
  for (const some of chunk(
    found.map(({ personId }) => String(personId)),
    AT_ONCE,
  )) {
    // Maps by id, because a query need not answer in the order of the ids asked for. An address is
    // found in two steps, from the person to the user.
    const people = new Map(getPeople(some).map((person) => [person._id, person]));
    const users = new Map(getUsers([...people.values()]).map((user) => [user._id, user]));
    const profiles = new Map(getProfiles(communityId, some).map((profile) => [profile.personId, profile]));
    const seats = groupBy(
      getCollection(MEETINGS_MEMBERSHIPS)
        .find({ communityId, personId: { $in: some }, checkedInAt: { $ne: null } })
        .fetch(),
      "personId",
    );
    for (const personId of some) {
      const profile = profiles.get(personId);
      // Somebody may have gone since the list was read.
      if (!profile) continue;
      // Filtering the sessions, not the seats, keeps them in order of start and leaves out
      // private, canceled and removed ones, even if the person checked in.
      const attended = sessions.filter(({ _id }) =>
        seats[personId]?.some(({ meetingId }) => meetingId === _id),
      );
      // These come from the batch's own queries and go before the mappers. The test below is for
      // the key, so somebody without an address gets an empty cell and primaryEmail is not called.
      const known: Readonly<Record<string, unknown>> = {
        [EMAIL]: emailMapper(users.get(people.get(personId)?.userId ?? "")),
        [SESSIONS_ATTENDED]: attended.map(({ name }) => name).join("; "),
      };
      yield toLine([
        ...columns.map(({ field }, index) =>
          toCell(field in known ? known[field] : shared[index]?.(profile)),
        ),
        ...attributes.map(({ key }) => toCell(readers[key]?.(profile))),
      ]);
    }
    // Comes after each batch, so a long export lets other work run in between.
    await othersTurn();
  }
}
