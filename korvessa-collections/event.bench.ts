/*
 * Measures how many times as long the document store takes as hand-written SQL for the same work
 * on the same event. A run fills a new store and a plain SQLite database with equal ids and
 * documents, warms up both, then times them by turns with the same question numbers and gives the
 * median of the ratios. Differing answers end the run with an error, so the two sides must agree
 * in content and order. Searching by name and reading an agenda leave the data alone; joining a
 * meeting changes it.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { type Fields, stringify } from "korvessa-platform/ejson";
import { median } from "korvessa-platform/testing/measuring";
import { randomId } from "korvessa-platform/random";
import { openStore } from "korvessa-platform/store/store";
import "korvessa-collections/collections";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { times } from "korvessa-vendor/lodash";
import { Database } from "korvessa-vendor/libsql";

const PEOPLE = 10_000;
/**
 * Joining uses up one meeting per question: numbers 0 to 999 are timed and 1000 to 1899 warm up.
 * With fewer meetings than ROUNDS * TURN + WARM_UP, some questions would find none.
 */
const MEETINGS = 2000;
const MEMBERS = 30;
const ROUNDS = 200;
const TURN = 5;
/** So many questions are asked before, where each can be asked only once. */
const WARM_UP = 900;
/** After so many searches their code is compiled, as it is in a server that has run for a while. */
const MANY_SEARCHES = 6000;

/**
 * A place divides by the next power of 7 and wraps at fifteen: 37 gives 7, 5, 0, 0, 0, hence
 * "hufinananan". The shortest name has ten letters, so the cut in partOf always leaves seven.
 */
const SYLLABLES = [
  "an",
  "bel",
  "cor",
  "da",
  "él",
  "fin",
  "ga",
  "hu",
  "is",
  "jö",
  "kla",
  "li",
  "mar",
  "no",
  "ro",
];

/** Names in which each part of three syllables stands a few times. */
const nameOf = (number: number): string =>
  times(5, (place) => SYLLABLES[Math.floor(number / 7 ** place) % SYLLABLES.length]).join("");

/** As most people type it, and as somebody keeps it who makes tables by hand. */
const withoutAccents = (name: string): string => name.replaceAll("é", "e").replaceAll("ö", "o");

/** The same event in tables that somebody has made by hand for just these questions. */
const TABLES = `PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA cache_size = -65536;
  CREATE TABLE profiles (number INTEGER PRIMARY KEY, person TEXT UNIQUE, community TEXT, name TEXT, document TEXT);
  CREATE VIRTUAL TABLE names USING fts5 (name, content = '', tokenize = 'trigram');
  CREATE TABLE meetings (id TEXT PRIMARY KEY, startsAt INTEGER, members INTEGER, capacity INTEGER, document TEXT);
  CREATE TABLE memberships (id TEXT PRIMARY KEY, meeting TEXT, person TEXT, role TEXT, document TEXT);
  CREATE INDEX byMeeting ON memberships (meeting, role);
  CREATE INDEX byPerson ON memberships (person);`;

/**
 * The full-text table keeps no text of its own (content = ''), so a match yields just a rowid,
 * which has to equal profiles.number. The community must be checked as well, since the index also
 * holds the people elsewhere under the same names.
 */
const PEOPLE_BY_NAME = `SELECT profiles.document FROM names JOIN profiles ON profiles.number = names.rowid
  WHERE names MATCH ? AND community = ? ORDER BY profiles.name LIMIT 20`;

/**
 * Meetings start a minute apart, so startsAt has no ties and the order is the same on both sides.
 */
const OWN_MEETINGS = `SELECT meetings.document FROM memberships JOIN meetings ON meetings.id = meeting
  WHERE person = ? ORDER BY startsAt`;

/**
 * From a person's own memberships it goes to the others in the same meetings and keeps the
 * speaker's and the person's. A meeting thus gives two rows, or one where the person is the
 * speaker.
 */
const SPEAKERS = `SELECT others.document FROM memberships JOIN memberships AS others USING (meeting)
  WHERE memberships.person = ? AND (others.role = ? OR others.person = memberships.person)`;

/** An event with all its people and agendas, and another one with people of the same names. */
function fill(database: Database) {
  const [communityId, elsewhere, attendee, speaker] = [randomId(), randomId(), randomId(), randomId()];
  const store = (collection: string, { _id = randomId(), ...fields }: Fields & { _id?: string }): string => {
    getCollection(collection).table.insert({ _id, ...fields });
    return _id;
  };
  for (const _id of [communityId, elsewhere]) store("communities", { _id, timeZone: "Europe/Berlin" });
  store("meetings-roles", { _id: attendee, communityId, key: ROLES_KEYS.ATTENDEE, isSystem: true });
  store("meetings-roles", { _id: speaker, communityId, key: ROLES_KEYS.SPEAKER });

  const addProfile = database.prepare("INSERT INTO profiles VALUES (?, ?, ?, ?, ?)");
  const addName = database.prepare("INSERT INTO names (rowid, name) VALUES (?, ?)");
  // Hides the join of node:path inside fill. The same profile goes into the store and, as text,
  // into the plain table, so both sides can answer with equal ids.
  const join = (number: number, community: string): string => {
    const lastName = nameOf(number);
    const personId = store("people", { userId: randomId() });
    const profile = {
      _id: randomId(),
      personId,
      communityId: community,
      lastName,
      membership: { isVisible: true },
      _searchCache: [{ _id: randomId(), ref: "people-profiles", value: lastName }],
      biography: "Has been to more fairs than anybody can count, and goes on. ".repeat(5),
    };
    store("people-profiles", profile);
    // Person 5 gets row 5 in the event and row 10,005 elsewhere, so the two communities never
    // share a row number.
    const row = number + (community === communityId ? 0 : PEOPLE);
    addProfile.run([row, personId, community, withoutAccents(lastName), stringify(profile)]);
    addName.run([row, withoutAccents(lastName)]);
    return personId;
  };
  const people = times(PEOPLE, (number) => join(number, communityId));
  times(PEOPLE, (number) => join(number, elsewhere));

  const addMeeting = database.prepare("INSERT INTO meetings VALUES (?, ?, ?, ?, ?)");
  const addMembership = database.prepare("INSERT INTO memberships VALUES (?, ?, ?, ?, ?)");
  const meetings = times(MEETINGS, (number) => {
    const startsAt = new Date(Date.UTC(2035, 4, 1) + number * 60_000);
    // The count is written with the meeting and must match the thirty memberships stored beneath,
    // since joining adds one to it. A capacity of 300 leaves room for that.
    const counts = { membershipsCount: MEMBERS, capacity: 10 * MEMBERS };
    const meeting = {
      _id: randomId(),
      communityId,
      name: `Session ${number}`,
      startsAt,
      duration: 45,
      ...counts,
    };
    const meetingId = store("meetings", meeting);
    addMeeting.run([meetingId, Number(startsAt), MEMBERS, 10 * MEMBERS, stringify(meeting)]);
    times(MEMBERS, (place) => {
      // Meeting 1 takes person 30 for place 0, 361 for place 1 and 692 for place 2. Thirty steps
      // of 331 stay below 10,000, so nobody is in a meeting twice.
      const personId = people[(number * MEMBERS + place * 331) % PEOPLE] ?? "";
      const role = place === 0 ? speaker : attendee;
      const membership = { _id: randomId(), meetingId, personId, communityId, rolesIds: [role] };
      store("meetings-memberships", membership);
      addMembership.run([membership._id, meetingId, personId, role, stringify(membership)]);
    });
    return meetingId;
  });
  return { communityId, attendee, speaker, people, meetings };
}

type Event = ReturnType<typeof fill>;

/** How many times as long the first one takes, which has to answer the same. */
async function compare(
  prepare: (event: Event, database: Database) => readonly [ByStore: Question, byHand: Question],
  warmUp = WARM_UP,
): Promise<number> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
  const slow: string[] = [];
  const store = openStore({ folder, onSlow: (...search) => void slow.push(search.join(" ")) });
  keepDocumentsIn(store);
  const database = new Database(join(folder, "plain.db"));
  database.exec(`${TABLES} BEGIN`);
  const event = store.atomic(() => fill(database));
  database.exec("COMMIT");
  await new Promise((resolve) => void setTimeout(resolve, 10));
  const [byStore, byHand] = prepare(event, database);
  // The store keeps the figures by which the database chooses between indexes up to date, once there are any.
  for (const question of [byStore, byHand]) times(warmUp, (turn) => question(ROUNDS * TURN + turn));
  store.engine.execute("PRAGMA optimize");
  // Forgets what was slow during the warm-up. The array itself must stay, because onSlow adds to
  // it; more than 100 entries gathered while timing end the run below.
  slow.length = 0;
  // Round 3 asks questions 15 to 19. The duration is taken before the answers become text, because
  // an object's members are evaluated in order; swapped, the time would include JSON.stringify.
  const time = (question: Question, round: number) => {
    const begin = performance.now();
    const answers = times(TURN, (turn) => question(round * TURN + turn));
    return { duration: performance.now() - begin, answers: JSON.stringify(answers) };
  };
  const ratios = times(ROUNDS, (round) => {
    const [one, other] = [time(byStore, round), time(byHand, round)];
    if (one.answers !== other.answers) throw new Error(`${one.answers} is not ${other.answers}`);
    return one.duration / other.duration;
  });
  database.close();
  await store.close();
  rmSync(folder, { recursive: true });
  // Without an index all are slow; a busy machine holds up one or the other.
  if (slow.length > (ROUNDS * TURN) / 10) throw new Error(`Slow searches: ${slow.join(", ")}`);
  return median(ratios);
}

/** Answers ids, or numbers. */
type Question = (round: number) => readonly unknown[];

const cellsOf = (row: unknown): readonly unknown[] => (Array.isArray(row) ? row : []);

const rows = (found: readonly unknown[]): readonly { _id: string }[] =>
  found.map((row) => JSON.parse(String(cellsOf(row)[0])));

const idsOf = (documents: readonly Readonly<{ _id: string }>[]): string[] => documents.map(({ _id }) => _id);

const searchPeople = () =>
  compare(({ communityId }, database) => {
    const statement = database.prepare(PEOPLE_BY_NAME).raw();
    // Question 1 takes number 37, "hufinananan", and cuts out "finanan". Both sides get it without
    // accents, though the store's documents have them, so the store must match "jo" with "jö" for
    // the answers to agree.
    const partOf = (round: number): string => withoutAccents(nameOf(round * 37)).slice(2, 9);
    const sortBy = [{ field: "lastName", order: 1 as const }];
    return [
      (round) =>
        idsOf(
          getCollection("people-profiles")
            .findBy("search", {
              communityId,
              isVisible: true,
              _searchCache: [{ value: partOf(round) }],
              sortBy,
              limit: 20,
            })
            .fetch(),
        ),
      (round) => idsOf(rows(statement.all([`"${partOf(round)}"`, communityId]))),
    ];
  }, MANY_SEARCHES);

const readAgenda = () =>
  compare(({ communityId, speaker, people }, database) => {
    const own = database.prepare(OWN_MEETINGS).raw();
    const shown = database.prepare(SPEAKERS).raw();
    const personOf = (round: number): string => people[(round * 97) % PEOPLE] ?? "";
    const memberships = getCollection("meetings-memberships");
    return [
      (round) => {
        const personId = personOf(round);
        const ids = memberships
          .findBy("personId", { communityId, personId })
          .map(({ meetingId }) => meetingId ?? "");
        const sortBy = [{ field: "startsAt", order: 1 as const }];
        const meetings = getCollection("meetings").findBy("ids", { communityId, ids, sortBy }).fetch();
        const terms = { communityId, personId, rolesIds: [speaker], meetingIds: ids };
        // Meetings keep their order by start, which is part of the answer. The memberships are
        // sorted by id because neither side asks for an order of them.
        return [...idsOf(meetings), ...idsOf(memberships.findBy("agenda", terms).fetch()).toSorted()];
      },
      (round) => {
        const personId = personOf(round);
        const meetings = idsOf(rows(own.all([personId])));
        return [...meetings, ...idsOf(rows(shown.all([personId, speaker]))).toSorted()];
      },
    ];
  });

/** What a new member changes, as somebody would write it who has just this to do. */
function joinByHand(database: Database, { communityId, attendee }: Event) {
  const findMeeting = database.prepare("SELECT members, capacity FROM meetings WHERE id = ?").raw();
  const findProfile = database.prepare("SELECT document FROM profiles WHERE person = ?").raw();
  const addMembership = database.prepare("INSERT INTO memberships VALUES (?, ?, ?, ?, ?)");
  const count = database.prepare("UPDATE meetings SET members = members + 1 WHERE id = ?");
  const changeProfile = database.prepare("UPDATE profiles SET document = ? WHERE person = ?");
  return (meetingId: string, personId: string): number => {
    // Takes the write lock before the count is read, so no other writer can fill the meeting
    // between the check and the update.
    database.exec("BEGIN IMMEDIATE");
    // An unknown meeting gives no cells, so members is undefined and the next line throws as it
    // does for a full one.
    const [members, capacity] = cellsOf(findMeeting.get([meetingId])).map(Number);
    if (members === undefined || members === capacity) throw new Error("The meeting is full");
    const [_id, now] = [randomId(), new Date()];
    const stamps = { createdAt: now, updatedAt: now };
    const membership = { _id, meetingId, personId, communityId, rolesIds: [attendee], ...stamps };
    addMembership.run([_id, meetingId, personId, attendee, stringify(membership)]);
    count.run([meetingId]);
    const profile = JSON.parse(String(cellsOf(findProfile.get([personId]))[0]));
    const meetingsIds = [...(profile.meetingsIds ?? []), meetingId];
    changeProfile.run([stringify({ ...profile, meetingsIds, updatedAt: now }), personId]);
    database.exec("COMMIT");
    return members + 1;
  };
}

const joinMeetings = () =>
  compare((event, database) => {
    const { communityId, people, meetings } = event;
    const join = joinByHand(database, event);
    // Nobody of them is in the meeting yet.
    const who = (round: number) =>
      [meetings[round] ?? "", people[(round * MEMBERS + 7) % PEOPLE] ?? ""] as const;
    // Question 1 puts person 37 into meeting 1, whose members are 30, 361, 692 and so on in steps
    // of 331. No step within thirty places lands 7 after the first, so nobody joins a meeting
    // twice.
    return [
      (round) => {
        const [meetingId, personId] = who(round);
        getCollection("meetings-memberships").insert({ meetingId, personId, communityId });
        // Reads the stored count again, so the insert must have raised it from 30 to 31 by the
        // time it returns, or compare throws.
        return [getCollection("meetings").findOne(meetingId)?.membershipsCount];
      },
      (round) => [join(...who(round))],
    ];
  });

/**
 * Each measure builds its own event and resolves to a ratio of times: 2 means twice as long as the
 * SQL by hand.
 */
export const benches = [
  { name: "people by a part of their name ÷ hand-written SQL", goal: 2, atMost: true, measure: searchPeople },
  { name: "a member's agenda ÷ hand-written SQL", goal: 10, atMost: true, measure: readAgenda },
  {
    name: "a membership with all that follows ÷ hand-written SQL",
    goal: 20,
    atMost: true,
    measure: joinMeetings,
  },
];
