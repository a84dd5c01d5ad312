/*
 * Plays random histories of an event and checks after each import that it holds what the rule in
 * testing/rule says. Every history is lived twice: in the collections, through real import jobs
 * and model calls, and in plain records, through importFile, takeOut and small changes made by
 * hand. In each step a file's lines are edited, people act in the event, and the file is imported
 * into both. Then system.read and expected bring the two into one shape to be compared. The same
 * file is imported once more, and this must change nothing.
 */
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { updateMemberships } from "korvessa-collections/collections/meetings/people-roles";
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { runImport } from "korvessa-importer/server/import/run-import";
import {
  type Entry,
  importFile,
  isHere,
  type Kind,
  type Notes,
  type Records,
  takeOut,
} from "korvessa-importer/server/import/testing/rule";
import { getCollection } from "korvessa-platform/collection/registry";
import { seeded } from "korvessa-platform/testing/seeded";
import { mapValues, omit, sortBy, union, uniq, uniqBy, without } from "korvessa-vendor/lodash";
import { expect, test, vi } from "vitest";

const profiles = getCollection("people-profiles");
const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");
const booths = getCollection("organizations-profiles");
const staff = getCollection("organizations-memberships");
const labels = getCollection("labels");

const ROLES = ["speaker", "moderator", "attendee"];

/** What the columns of each file can hold. Names are never emptied: no record can be without one. */
const VALUES: Readonly<Record<Kind, Readonly<Record<string, readonly string[]>>>> = {
  people: { firstName: ["Ada", "Lee"], title: ["", "Poet", "Engineer"] },
  sessions: {
    name: ["Talk", "Lecture"],
    description: ["", "About ships", "About harbours"],
    location: ["", "Hall 1", "Hall 2"],
    startsAt: ["", at(2, "09:00").toISOString(), at(2, "15:00").toISOString()],
    parent: ["", "s1", "s2"],
  },
  booths: { name: ["Acme", "Ampere"], description: ["", "We build ships"] },
};
/**
 * These columns hold several names in one cell. Each name here must also be a key of the lists
 * that read returns, or the comparison with expected fails.
 */
const LISTS: Readonly<Record<Kind, readonly string[]>> = {
  people: ["tags"],
  sessions: ROLES,
  booths: ["staff"],
};
const MODELS: Readonly<Record<Kind, string>> = {
  people: "People",
  sessions: "Agenda",
  booths: "Organizations",
};
/** The lists that somebody keeps. The second ones of a kind are there in every other history. */
const FILES = [
  ["registrations", "people"],
  ["agenda", "sessions"],
  ["exhibitors", "booths"],
  ["speakers", "people"],
  ["workshops", "sessions"],
] as const;
/**
 * A history without second files takes this many from the start of FILES, so the first three there
 * have to be one of each kind.
 */
const KINDS = 3;
/** They have no time: a session whose talks lie outside of it is refused. */
const PARENTS = ["s1", "s2"];
const TAGS = ["Press", "Student", "Sponsor"];

/** Of one record there can be several: somebody has cancelled and registered anew. */
type Line = {
  /**
   * The person, session or booth that is meant. It stays the same when the id changes: "p3" can
   * have the lines "p3.1" and "p3.2". In the file it stands as the last name.
   */
  is: string;
  id: string;
  isCancelled: boolean;
  values: Record<string, string>;
  lists: Record<string, string[]>;
};

type Sheet = Readonly<{ name: (typeof FILES)[number][0]; kind: Kind; lines: Line[] }>;

/** "p3.2" is the second registration of the third person. */
const whoHas = (id: unknown): string => String(id).replace(/\..*/, "");

const addressOf = (is: string): string => `${is}@example.org`;

/** What a cell says of a value. Two sessions or booths of one name would be one that has got another id. */
function textIn(column: string, is: string, value: string | undefined): string | undefined {
  // "Talk" of s1 is written as "Talk s1", and read takes the first word again, so the values must
  // be single words.
  if (column === "name" && value) return `${value} ${is}`;
  // Parents are named by their outside id: "s1" becomes "s1.1", which holds because sessions never
  // get a second id here.
  return column === "parent" && value ? `${value}.1` : value;
}

/** An event with its files, which outside systems write anew from time to time. */
async function startHistory() {
  const event = testEvent();
  const scope = { communityId: event.communityId };
  getCollection("meetings-roles").insert({ ...scope, key: "moderator", name: "Moderator" });
  const roleIds = new Map(
    ROLES.map((key) => [key, getCollection("meetings-roles").findOne({ ...scope, key })?._id ?? ""]),
  );
  const collectionName = "people-profiles";
  // The title is not among the fields that all profiles have, so the event must declare it before
  // a column can fill it.
  getCollection("profiles-attributes").insert({ ...scope, collectionName, name: "title", type: "String" });
  const labelSetId = getCollection("labels-labelSets").insert({ ...scope, name: "Tags", collectionName });
  const tagId = (name: string) => labels.findOrCreate({ ...scope, name, collectionName, labelSetId });

  // All jobs fetch the same address, and what they get is whatever text stands here at that
  // moment. Imports must therefore run one after another, each with its text set first.
  const file = { text: "" };
  const { root } = await startOutsideSystem(() => file.text);
  const fields: Readonly<Record<Kind, object>> = {
    people: { id: "membership.externalId", mail: "email", last: "lastName", tags: `labels.${labelSetId}` },
    sessions: {
      id: "externalId",
      parent: "parentExternalId",
      ...Object.fromEntries(ROLES.map((key) => [key, `people.${key}`])),
    },
    booths: { id: "membership.externalId", staff: "people.staff" },
  };
  // A mapped column bears the name of its field unless the kind's entry in fields says otherwise,
  // as "parent" does for parentExternalId. A row counts as cancelled when its "state" cell reads
  // exactly "cancelled".
  const startJob = (source: string, kind: Kind): string =>
    getCollection("import-jobs").insert({
      ...scope,
      dataModelName: MODELS[kind],
      dataSource: "FileUpload",
      status: "queued",
      fileInfo: { fileType: "CSV", fileUrl: root, source },
      fieldMappings: { mappings: { ...mapValues(VALUES[kind], (_, name) => name), ...fields[kind] } },
      importSettings: {
        applyRemoveCriteria: true,
        removeCriteriaFieldName: "state",
        removeCriteriaCheckOperation: "equals",
        removeCriteriaFieldValue: "cancelled",
      },
    });
  // Each file has one job for the whole history, which runs again with every import of that file.
  const jobs = new Map(FILES.map(([name, kind]) => [name, startJob(name, kind)]));

  const people = () =>
    profiles.find({ ...scope, removedAt: null, "membership.externalId": { $ne: null } }).fetch();
  // The id is cut down to the person, since somebody who has registered anew may be here as
  // "p3.2". Sessions and booths keep their first id, so the two below can ask for it directly.
  const personOf = (is: string) => people().find(({ membership }) => whoHas(membership.externalId) === is);
  const sessionOf = (is: string) => meetings.findOne({ ...scope, removedAt: null, externalId: `${is}.1` });
  const boothOf = (is: string) =>
    booths.findOne({ ...scope, removedAt: null, "membership.externalId": `${is}.1` });
  const nameOf = (personId: string | undefined) =>
    whoHas(profiles.findOne({ ...scope, personId, removedAt: null })?.membership?.externalId);

  return {
    event,
    tagId,
    personOf,
    sessionOf,
    boothOf,
    roleIds,
    async import({ name, kind }: Sheet, lines: readonly Line[], left: readonly string[]) {
      // Lists end with their sign, as some tools write them: a cancelled row with a single name would be about that seat alone.
      const cell = (value: string | readonly string[] = "") =>
        `"${typeof value === "string" ? value : value.map((one) => `${one},`).join("")}"`;
      // A column that is left out is missing from the header too, which is something else than a
      // column with empty cells.
      const columns = [...Object.keys(VALUES[kind]), ...LISTS[kind]].filter((name) => !left.includes(name));
      const rows = lines.map(({ is, id, isCancelled, values, lists }) =>
        [
          id,
          addressOf(is),
          is,
          isCancelled ? "cancelled" : "",
          ...columns.map((column) => textIn(column, is, values[column]) ?? lists[column]),
        ]
          .map(cell)
          .join(),
      );
      // The first four names must stand in the same order as the first four cells of each row
      // above.
      file.text = [["id", "mail", "last", "state", ...columns].join(), ...rows].join("\n");
      const job = jobs.get(name) ?? "";
      await runImport(job, { signal: new AbortController().signal });
      // The answer serves twice: it is told in the story of a failure, and the counts of the
      // second import are looked for in it.
      return `${name}: ${file.text}\n${JSON.stringify(getCollection("import-jobs").findOne(job)?.lastRunSummary)}`;
    },
    /** What stands in the event. */
    read: () => ({
      people: Object.fromEntries(
        profiles
          .find({ ...scope, removedAt: null, "membership.externalId": { $ne: null } })
          .map((profile) => [
            whoHas(profile.membership?.externalId),
            {
              values: { firstName: profile.firstName ?? "", title: String(Object(profile).title ?? "") },
              lists: { tags: sortBy((profile.labelsIds ?? []).map((id) => labels.findOne(id)?.name)) },
            },
          ]),
      ),
      sessions: Object.fromEntries(
        meetings.find({ ...scope, removedAt: null }).map((meeting) => [
          whoHas(meeting.externalId),
          {
            values: {
              name: meeting.name?.split(" ")[0] ?? "",
              description: meeting.description ?? "",
              location: getCollection("resources-locations").findOne(meeting.locationId ?? "")?.name ?? "",
              startsAt: meeting.startsAt?.toISOString() ?? "",
              parent: meeting.parentId ? whoHas(meetings.findOne(meeting.parentId)?.externalId) : "",
            },
            lists: Object.fromEntries(
              ROLES.map((key) => [
                key,
                sortBy(
                  memberships
                    .find({ ...scope, meetingId: meeting._id, rolesIds: roleIds.get(key) ?? "" })
                    .map(({ personId }) => nameOf(personId)),
                ),
              ]),
            ),
          },
        ]),
      ),
      booths: Object.fromEntries(
        booths
          .find({ ...scope, removedAt: null })
          .map(({ organizationId, membership, name, description }) => [
            whoHas(membership?.externalId),
            {
              values: { name: name?.split(" ")[0] ?? "", description: description ?? "" },
              lists: { staff: sortBy(staff.getPeopleIds({ ...scope, organizationId }).map(nameOf)) },
            },
          ]),
      ),
    }),
  };
}

/** What the rule says that stands in the event. */
const expected = (records: Records) =>
  mapValues(records, (entries, kind: Kind) =>
    mapValues(entries, ({ values, lists }: Entry) => ({
      values: mapValues(VALUES[kind], (_, name) => values[name]?.here ?? ""),
      lists: Object.fromEntries(LISTS[kind].map((name) => [name, sortBy(lists[name]?.here)])),
    })),
  );

const STEPS = 40;

async function liveThrough(seed: number): Promise<void> {
  // The choices are drawn from the seed, so a history that fails can be lived again by the number
  // that its story names.
  const { below, chance, pick } = seeded(seed);
  const { event, tagId, personOf, sessionOf, boothOf, roleIds, ...system } = await startHistory();
  const { communityId } = event;
  const scope = { communityId };
  const records: Records = { people: {}, sessions: {}, booths: {} };
  const notes: Notes = {};
  const history: string[] = [];
  // Even seeds have all five files, so that two of them can tell of the same person or session.
  // Odd ones have a single file of each kind.
  const hasOthers = seed % 2 === 0;
  const sheets: readonly Sheet[] = FILES.slice(0, hasOthers ? FILES.length : KINDS).map(([name, kind]) => ({
    name,
    kind,
    lines: [],
  }));
  const linesOf = (kind: Kind): Line[] => sheets.flatMap((sheet) => (sheet.kind === kind ? sheet.lines : []));
  /** Whoever has another address here than in the lists. */
  const readdressed = new Map<string, string>();
  /** By their own id and address here, and by those that lists have for them. */
  const isCalled = (is: string, name: string): boolean =>
    [readdressed.get(is) ?? addressOf(is), personOf(is)?.membership.externalId].includes(name) ||
    Object.values(notes).some((known) =>
      [...known].some(
        ([id, note]) =>
          note.is === is &&
          !note.isOff &&
          isHere(records, "people", note) &&
          [id, addressOf(is)].includes(name),
      ),
    );
  // A tag stands for itself, while a person is sought by id or address. A name that belongs to
  // nobody in the records gives undefined.
  const find = (name: string): string | undefined =>
    TAGS.includes(name) ? name : Object.keys(records.people).find((is) => isCalled(is, name));

  const namesFor = (column: string): string[] => {
    if (column === "tags") return TAGS.filter(() => chance(0.4));
    // Somebody with two registrations counts once for each id, so a list can name a person by an
    // id that has since been cancelled.
    return uniqBy(linesOf("people"), "id")
      .filter(() => chance(0.25))
      .map(({ is, id }) => (chance(0.5) ? id : addressOf(is)));
  };
  function add({ kind, lines }: Sheet): void {
    const known = uniq(linesOf(kind).map((line) => line.is));
    // Mostly the lists of a kind tell of the same records.
    const elsewhere = known.filter((one) => !lines.some((line) => line.is === one));
    // New records are numbered on from those known: after p1 and p2 comes "p3". Lines are
    // cancelled but never deleted from a sheet, so no number is given twice.
    const is = elsewhere.length > 0 && chance(0.8) ? pick(elsewhere) : `${kind[0]}${known.length + 1}`;
    const values: Record<string, string> = mapValues(VALUES[kind], (known) => pick(known));
    // Without a parent of their own these two can never end up under each other or under
    // themselves.
    if (PARENTS.includes(is)) Object.assign(values, { parent: "", startsAt: "" });
    lines.push({
      is,
      id: `${is}.1`,
      isCancelled: false,
      values,
      lists: Object.fromEntries(LISTS[kind].map((name) => [name, namesFor(name)])),
    });
  }
  /** Lists that tell of the same for the first time call it so. */
  function agree({ name: file, kind, lines }: Sheet): void {
    const column = kind === "people" ? "firstName" : "name";
    for (const { is, id, values } of lines) {
      const entry = records[kind][is];
      const note = notes[file]?.get(id);
      // If s1 is "Talk" in the event and the workshops have no record of it that still stands,
      // their line says "Talk" too, whatever was drawn for it. A file that already has a say in
      // the record may go on calling it something else.
      if (entry && !(note && isHere(records, kind, note))) values[column] = entry.values[column]?.here ?? "";
    }
  }
  /** What the people behind the outside system do to one of its lines. */
  function edit({ kind, lines }: Sheet): void {
    const line = pick(lines);
    // Lists are put in twice so that they change more often: of the five entries for people, two
    // are "tags".
    const column = pick([...Object.keys(line.values), ...LISTS[kind], ...LISTS[kind], "state"]);
    if (["parent", "startsAt"].includes(column) && PARENTS.includes(line.is)) return;
    if (column in line.values) line.values[column] = pick(VALUES[kind][column] ?? []);
    else if (column in line.lists) {
      // For sessions this can move everybody from one role to another. People and booths have only
      // one list, so there a swap changes nothing.
      const other = pick(LISTS[kind]);
      if (chance(0.3))
        [line.lists[column], line.lists[other]] = [line.lists[other] ?? [], line.lists[column] ?? []];
      else line.lists[column] = namesFor(column);
    } else if (chance(0.5)) {
      // This has to be worked out before the loop, which cancels the line itself as well.
      const isCancelled = !line.isCancelled;
      // Nobody has two registrations at once.
      for (const each of lines) if (each.is === line.is) each.isCancelled = true;
      line.isCancelled = isCancelled;
    } else {
      // Cancelled and ordered anew: both stand in the list, and people get another id.
      for (const each of lines) if (each.is === line.is) each.isCancelled = true;
      const isSame = hasOthers || kind !== "people" || readdressed.has(line.is);
      // With one line of p3 in the file, the new registration is "p3.2". The id stays the same
      // where a second list tells of people too, and for whoever has changed address here.
      const id = isSame ? line.id : `${line.is}.${lines.filter(({ is }) => is === line.is).length + 1}`;
      // The copy needs values and lists of its own, or a later edit of one line would change the
      // other as well.
      lines.push({ ...structuredClone(line), id, isCancelled: false });
    }
  }

  /** What members and organisers do here. */
  function act(): void {
    const [person, session, booth] = (["people", "sessions", "booths"] as const).map((kind) => {
      const known = Object.keys(records[kind]);
      return known.length > 0 ? pick(known) : undefined;
    });
    // Nobody can act before a file has brought the first person. A session or a booth may still be
    // missing, and the deeds that need one check for it.
    if (!person) return;
    const { _id = "", personId = "" } = personOf(person) ?? {};
    const own = records.people[person];
    const at = session ? records.sessions[session] : undefined;
    const meetingId = sessionOf(session ?? "")?._id ?? "";
    // A missing list is put into the entry itself, so that what a deed adds to it is kept. Deeds
    // change only what is "here" and leave what the files have said before.
    const listOf = (entry: Entry, name: string) => (entry.lists[name] ??= { here: [], before: {} });
    // Each deed does the same thing twice, in the event and in what the test knows of it. A change
    // to one side needs its match on the other, or the next comparison fails.
    const deeds: Readonly<Record<string, () => void>> = {
      changesTitle: () => {
        const title = pick(["Captain", "Poet"]);
        profiles.update(_id, { $set: { title } }, scope);
        if (own) (own.values["title"] ??= { here: "", before: {} }).here = title;
      },
      getsTag: () => {
        const name = pick(TAGS);
        profiles.update(_id, { $addToSet: { labelsIds: tagId(name) } }, scope);
        if (own) listOf(own, "tags").here = union(listOf(own, "tags").here, [name]);
      },
      losesTag: () => {
        const name = pick(TAGS);
        profiles.update(_id, { $pull: { labelsIds: tagId(name) } }, scope);
        if (own) listOf(own, "tags").here = without(listOf(own, "tags").here, name);
      },
      changesAddress: () => {
        const address = `new-${addressOf(person)}`;
        if (getCollection("users").findOne({ "emails.address": address })) return;
        getCollection("users").update(personOf(person)?.person()?.userId ?? "", {
          $set: { emails: [{ address, verified: true }] },
        });
        // From here on isCalled knows the person by the new address, and edit gives them no new id
        // any more.
        readdressed.set(person, address);
      },
      joins: () => {
        if (!at || ROLES.some((role) => listOf(at, role).here.includes(person))) return;
        memberships.insert({ ...scope, meetingId, personId });
        // A membership made without naming a role is expected to be that of an attendee, which is
        // why only people without a role in the session can join.
        listOf(at, "attendee").here.push(person);
      },
      leaves: () => {
        if (!at) return;
        memberships.remove({ ...scope, meetingId, personId });
        // All roles go at once, because they hang on the one membership that has been removed.
        for (const role of ROLES) listOf(at, role).here = without(listOf(at, role).here, person);
      },
      isNamed: () => {
        if (!at) return;
        const role = pick(ROLES);
        // The roles that the person already has are handed over along with the new one: a speaker
        // who is named moderator is expected to be both afterwards.
        const rolesIds = ROLES.filter((key) => key === role || listOf(at, key).here.includes(person)).map(
          (key) => roleIds.get(key) ?? "",
        );
        updateMemberships(meetingId, { ...scope, _peopleRoles: { [personId]: { rolesIds } } }, true);
        listOf(at, role).here = union(listOf(at, role).here, [person]);
      },
      staffs: () => {
        const place = booth ? records.booths[booth] : undefined;
        const organizationId = boothOf(booth ?? "")?.organizationId;
        if (!place || !organizationId) return;
        const list = listOf(place, "staff");
        // The deed goes both ways: whoever is on the staff leaves it, and anybody else joins.
        if (list.here.includes(person)) staff.removeMemberships(communityId, organizationId, [personId]);
        else staff.addMembers({ communityId, organizationId, peopleIds: [personId] });
        list.here = list.here.includes(person) ? without(list.here, person) : [...list.here, person];
      },
      isTakenOut: () => {
        if (!chance(0.3)) return;
        profiles.remove({ _id, ...scope });
        takeOut(records, "people", person);
      },
      cancelsSession: () => {
        if (!session || !chance(0.3)) return;
        meetings.remove({ _id: meetingId, ...scope });
        takeOut(records, "sessions", session);
      },
    };
    const deed = pick(Object.keys(deeds));
    // This is noted before the deed is done, so a story also tells of deeds that came to nothing,
    // such as "p2 joins s1 b1" where p2 already had a seat.
    history.push([person, deed, session, booth].join(" "));
    deeds[deed]?.();
  }

  for (let step = 0; step < STEPS; step++) {
    const sheet = pick(sheets);
    const { name, kind } = sheet;
    if (chance(0.5)) add(sheet);
    for (let edits = below(4); edits > 0 && sheet.lines.length > 0; edits--) edit(sheet);
    for (let acts = below(4); acts > 0; acts--) act();
    // This comes after the deeds, which may have taken records out, and before rows are made of
    // the lines.
    agree(sheet);
    // Some rows are left out, some columns too, and the order is another one each time.
    const missing = sheet.lines.filter(() => chance(0.1)).map(({ is }) => is);
    // Columns with "name" in them always stay, since a record cannot do without one. For sessions
    // the description, the place, the start, the parent and the three roles may be missing.
    const left = [...Object.keys(VALUES[kind]), ...LISTS[kind]].filter(
      (column) => !/name/i.test(column) && chance(0.1),
    );
    // Whoever is missing is missing with all lines, so a cancelled registration and the one that
    // follows it are left out together.
    const lines = sortBy(
      sheet.lines.filter(({ is }) => !missing.includes(is)),
      () => below(1000),
    );
    // Nobody can import a file without rows.
    if (lines.length === 0) continue;
    const [first] = lines.filter(({ isCancelled }) => !isCancelled);
    // Sometimes a row comes a second time at the very end, with the same id but the name "Other".
    // It goes only into this import: the sheet keeps its lines as they were.
    const isDoubled = first && chance(0.2);
    if (isDoubled)
      lines.push({
        ...first,
        values: { ...first.values, [kind === "people" ? "firstName" : "name"]: "Other" },
      });
    // The rule gets just what the file tells, without the columns left out, so that it can tell
    // silence from an empty cell.
    const rows = lines.map(({ is, id, isCancelled, values, lists }) => ({
      is,
      id,
      isCancelled,
      values: omit(values, left),
      lists: omit(lists, left),
    }));

    // The rule goes first because find looks up people's ids in the event, and the real import may
    // change these.
    importFile(records, kind, name, rows, find, notes);
    history.push(await system.import(sheet, lines, left));
    const story = () => `Seed ${seed}, the last of what happened:\n${history.slice(-12).join("\n")}`;
    expect(system.read(), story()).toEqual(expected(records));
    // The rule is not applied a second time: the records stay as they are, and the event must
    // still match them.
    const again = await system.import(sheet, lines, left);
    // The counts are sought in JSON text, so the summary must have these two next to each other
    // and in this order.
    expect(again, story()).toContain('"addedCount":0,"updatedCount":0');
    expect(again, story()).toContain('"removedCount":0');
    expect(system.read(), story()).toEqual(expected(records));
  }
}

/** `SEEDS=1-500` tries more of them. */
const [from = 1, to = 6] = (process.env["SEEDS"] ?? "").split("-").filter(Boolean).map(Number);

// Both ends of the range belong to it: "3-5" gives a length of 3 and the seeds 3, 4 and 5. Without
// a range the seeds 1 to 6 are tried, three of them with second files.
test.each(Array.from({ length: to - from + 1 }, (_, index) => from + index))(
  "files that change and people who act between them come out as the rule says (history %i)",
  async (seed) => {
    vi.spyOn(console, "log").mockReturnValue(undefined);
    await liveThrough(seed);
  },
);
