/*
 * Runs courses of imports against a test event and compares what the collections then hold with
 * plain lines of text. For each case `startEvent` makes an event and returns `bring`, `act` and
 * `read`, which share one replaceable file text and two maps. `bring` puts rows into that text,
 * queues a job for it and runs it; `act` writes to the collections as a person's deed would;
 * `read` turns the collections and the noted failures into lines. The steps run strictly one after
 * the other, because a later file is judged by what earlier ones left. After the outcome has been
 * compared, the last files come again and must count no change.
 */
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { runImport } from "korvessa-importer/server/import/run-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { updateMemberships } from "korvessa-collections/collections/meetings/people-roles";
import { findOrCreatePersonProfile } from "korvessa-collections/collections/users/sign-up";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { sortBy } from "korvessa-vendor/lodash";
import { expect, test, vi } from "vitest";

/*
 * What repeated lists do, as their organiser sees it. Each case is a course of events: files that come one after the other,
 * with what people do in between, and what the event holds at the end. The next night all files come again as they were the
 * last time, and change nothing.
 */

/** The lists with their columns. Rows whose "State" is "off" go out. */
const LISTS = {
  registrations: ["People", "Id,First,Last,Mail,State"],
  speakers: ["People", "Id,First,Last,Mail"],
  members: ["People", "First,Last,Mail"],
  badges: ["People", "Id,First,Last"],
  agenda: ["Agenda", "Id,Title,Speakers"],
  programme: ["Agenda", "Title,Speakers"],
  bookings: ["Agenda", "Id,Title,Guests"],
  exhibitors: ["Organizations", "Id,Name,Staff"],
} as const;

/**
 * Keyed by the models that `LISTS` names, and handed over whole for each list of a model:
 * `members` gets a mapping for "Id" though it has no such column. "State" is missing here on
 * purpose, since it fills no field and only the removal settings of the job name it.
 */
const FIELDS = {
  People: { Id: "membership.externalId", First: "firstName", Last: "lastName", Mail: "email" },
  Agenda: { Id: "externalId", Title: "name", Speakers: "people.speaker", Guests: "people.attendee" },
  Organizations: { Id: "membership.externalId", Name: "name", Staff: "people.staff" },
};

/**
 * A file with its rows: its name begins with that of a list above, and may end with the option --list. Or else what somebody
 * does, or what is done to them: "Ada signs in".
 */
type Step = readonly [file: string, ...rows: string[]] | string;

/** Of the outcome, people with their address, sessions with who speaks (and who comes), booths with their staff, and failures. */
type Case = readonly [course: string, steps: readonly Step[], outcome: readonly string[]];

/**
 * Fits the first four columns of `registrations` and of `speakers`. With ",off" behind it the
 * fifth column is filled, and the row calls her off.
 */
const ADA = "1,Ada,Berg,ada@x.org";
const BOB = "2,Bob,Dahl,bob@x.org";

/**
 * The lines of an outcome stand in the order in which `read` gives them: people, sessions and
 * booths, each group sorted by its whole lines, and failures last. They are compared twice, so a
 * row that is expected to fail must fail again when its file is repeated.
 */
const CASES: readonly Case[] = [
  // Whom a row means.
  [
    "Two lists with ids of their own have one person by both",
    [
      ["registrations", "R1,Ada,Berg,ada@x.org"],
      ["speakers", "S1,Ada,Berg,ada@x.org"],
      ["agenda", "1,Opening,S1", "2,Panel,R1"],
    ],
    ["Ada Berg ada@x.org", "Opening: Ada", "Panel: Ada"],
  ],
  [
    "Where both count from 1, the address tells people apart, and a session that names a 1 has nobody",
    [
      ["registrations", ADA],
      ["speakers", "1,Gro,Lund,gro@x.org"],
      ["agenda", "1,Opening,1", "2,Panel,gro@x.org"],
    ],
    ["Ada Berg ada@x.org", "Gro Lund gro@x.org", "Opening:", "Panel: Gro"],
  ],
  [
    "A placeholder, or somebody who has never come, becomes whoever gets the ticket, who has their seats",
    [
      ["registrations", "1,Guest,One,", "2,Jan,de Vries,jan@x.org"],
      ["bookings", '1,Dinner,"1,2"'],
      ["registrations", ADA, "2,Piet,de Boer,piet@x.org"],
    ],
    ["Ada Berg ada@x.org, who was Guest", "Piet de Boer piet@x.org, who was Jan", "Dinner: (Ada Piet)"],
  ],
  [
    "Nobody gets the account of somebody who has signed in: both are there when the ticket passes on",
    [
      ["registrations", "1,Jan,de Vries,jan@x.org"],
      "Jan signs in",
      ["registrations", "1,Piet,de Boer,piet@x.org"],
      ["agenda", "1,Opening,1"],
    ],
    ["Jan de Vries jan@x.org", "Piet de Boer piet@x.org", "Opening: Piet"],
  ],
  [
    "Nor that of whoever was let in or scanned, and has never opened the app: the lead's notes are about them",
    [
      ["registrations", ADA, BOB, "3,Cleo,Falk,cleo@x.org"],
      ["bookings", "1,Dinner,cleo@x.org"],
      "Ada is let in",
      "Bob is scanned",
      "Cleo comes to the Dinner",
      ["registrations", "1,Olga,Lund,olga@x.org", "2,Piet,Maes,piet@x.org", "3,Cleo,Falk,cleo@x.org"],
      ["registrations", "1,Olga,Lund,olga@x.org", "2,Piet,Maes,piet@x.org", "3,Tim,Vik,tim@x.org"],
    ],
    [
      ...["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Cleo Falk cleo@x.org"],
      ...["Olga Lund olga@x.org", "Piet Maes piet@x.org", "Tim Vik tim@x.org"],
      "Dinner: (Cleo)",
    ],
  ],
  [
    "Who has signed in keeps the address, whatever the list says, and is still meant by both",
    [
      ["registrations", ADA],
      "Ada signs in",
      ["registrations", "1,Ada,Berg,ada@new.org"],
      ["members", "Ada,Berg,ada@new.org"],
      ["agenda", "1,Opening,ada@x.org", "2,Panel,ada@new.org"],
    ],
    ["Ada Berg ada@x.org", "Opening: Ada", "Panel: Ada"],
  ],
  [
    "Who has taken another address here is still meant by the old one",
    [
      ["registrations", ADA],
      "Ada moves",
      ["members", "Ada,Berg,ada@x.org"],
      ["agenda", "1,Opening,ada@x.org"],
    ],
    ["Ada Berg ada@home.org", "Opening: Ada"],
  ],
  [
    "Who marries is the same with the address as before; with another one too nobody can tell, and the row fails",
    [
      ["registrations", ADA, BOB],
      "Ada signs in",
      "Bob signs in",
      ["registrations", "1,Ada,Moos,ada@x.org", "2,Bob,Moos,moos@x.org"],
    ],
    ["Ada Moos ada@x.org", "Bob Dahl bob@x.org", "fails: 2,Bob,Moos,moos@x.org"],
  ],
  [
    "Several people with one address all come, and one of them has it",
    [["registrations", ADA, "2,Bo,Berg,ada@x.org", "3,Cleo,Falk,ada@x.org"]],
    ["Ada Berg ada@x.org", "Bo Berg", "Cleo Falk"],
  ],
  [
    "Whoever comes later with somebody's address does not become them, in whatever order the rows stand",
    [
      ["members", "Ada,Berg,ada@x.org"],
      ["registrations", "1,Eva,Lund,eva@x.org"],
      ["bookings", '1,Dinner,"ada@x.org,eva@x.org"'],
      "Ada signs in",
      ["members", "Bo,Berg,ada@x.org", "Ada,Berg,ada@x.org"],
      ["registrations", "1,Cleo,Falk,eva@x.org", "2,Eva,Lund,eva@x.org"],
    ],
    ["Ada Berg ada@x.org", "Bo Berg", "Cleo Falk", "Eva Lund eva@x.org", "Dinner: (Ada Eva)"],
  ],
  [
    "A speaker whose address was not known yet, and who has registered meanwhile, is there once",
    [
      ["speakers", "S1,Per,Lie,"],
      ["agenda", "1,Opening,S1"],
      ["registrations", "7,Per,Lie,per@x.org"],
      ["speakers", "S1,Per,Lie,per@x.org"],
      ["agenda", "1,Opening,S1"],
      ["speakers", "S1,Per,Lie,per@x.org"],
    ],
    ["Per Lie per@x.org", "Opening: Per"],
  ],
  [
    "Addresses that stood beside the wrong names come right",
    [
      ["registrations", "1,Ada,Berg,bob@x.org", "2,Bob,Dahl,ada@x.org"],
      ["registrations", ADA, BOB],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org"],
  ],
  [
    "Nobody loses their address to a column that has slipped by a row",
    [
      ["registrations", ADA, BOB, "3,Cleo,Falk,cleo@x.org"],
      "Cleo signs in",
      ["registrations", "1,Ada,Berg,cleo@x.org", "2,Bob,Dahl,ada@x.org", "3,Cleo,Falk,bob@x.org"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Cleo Falk cleo@x.org"],
  ],
  [
    "The address of who has cancelled passes to a colleague",
    [
      ["registrations", ADA, BOB],
      ["registrations", `${ADA},off`, "2,Bob,Dahl,ada@x.org"],
    ],
    ["Bob Dahl ada@x.org"],
  ],
  [
    "Somebody new without an address is not taken for one who has cancelled",
    [
      ["registrations", ADA],
      ["registrations", "1,Ada,Berg,,off", "3,Carl,Moos,"],
    ],
    ["Carl Moos"],
  ],
  [
    "A corrected address in a list without ids is a second person",
    [
      ["members", "Ada,Berg,ada@y.org"],
      ["members", "Ada,Berg,ada@x.org"],
    ],
    ["Ada Berg ada@x.org", "Ada Berg ada@y.org"],
  ],
  [
    "An assistant does not become the speaker whose mails they read",
    [["registrations", ADA], "Ada signs in", ["speakers", "S1,Erik,Lund,ada@x.org"]],
    ["Ada Berg ada@x.org", "fails: S1,Erik,Lund,ada@x.org"],
  ],
  [
    "Badges without addresses bring nicknames, and no other person's name",
    [
      ["registrations", ADA, BOB],
      ["badges", "1,Adi,Berg", "2,Olga,Roth"],
    ],
    ["Adi Berg ada@x.org, who was Ada", "Bob Dahl bob@x.org", "fails: 2,Olga,Roth"],
  ],
  [
    "Badges are swapped",
    [
      ["registrations", ADA, BOB],
      ["registrations", "2,Ada,Berg,ada@x.org", "1,Bob,Dahl,bob@x.org"],
      ["agenda", "1,Opening,1", "2,Panel,2"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Bob", "Panel: Ada"],
  ],
  [
    "Row numbers move on, and all stay who and what they are",
    [
      ["registrations", ADA, BOB],
      ["agenda", "1,Opening,ada@x.org", "2,Panel,bob@x.org"],
      "Cem joins the Panel",
      ["registrations", "1,Aaron,Aas,aaron@x.org", "2,Ada,Berg,ada@x.org", "3,Bob,Dahl,bob@x.org"],
      ["agenda", "1,Coffee,", "2,Opening,ada@x.org", "3,Panel,bob@x.org"],
    ],
    [
      "Aaron Aas aaron@x.org",
      "Ada Berg ada@x.org",
      "Bob Dahl bob@x.org",
      "Cem Kaya cem@x.org",
      "Coffee:",
      "Opening: Ada",
      "Panel: Bob (Cem)",
    ],
  ],
  [
    "Ids that come later, or are all new, find the sessions and booths that are there",
    [
      ["registrations", ADA],
      ["programme", "Opening,ada@x.org"],
      "Cem joins the Opening",
      ["agenda --list programme", "1,Opening,ada@x.org"],
      ["agenda", "2027-1,Opening,ada@x.org"],
      ["exhibitors", "1,Kelp,ada@x.org"],
      ["exhibitors", "2027-1,Kelp,ada@x.org"],
    ],
    ["Ada Berg ada@x.org", "Cem Kaya cem@x.org", "Opening: Ada (Cem)", "Kelp: Ada"],
  ],
  // Which list a file goes on with.
  [
    "Dates, copies and versions in a file's name do not count, and whom a cell no longer names goes",
    [
      ["registrations", ADA, BOB],
      ["agenda 2027-04-01", "1,Opening,1"],
      ["agenda v2 (1)", "1,Opening,2"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Bob"],
  ],
  [
    "A file of another name that has other speakers is refused until somebody says whose place it takes",
    [
      ["registrations", ADA, BOB],
      ["agenda draft", "1,Opening,1"],
      ["agenda final", "1,Opening,2"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Ada", "refused: agenda final"],
  ],
  [
    "It takes the place of the list that is named",
    [
      ["registrations", ADA, BOB],
      ["agenda draft", "1,Opening,1", "2,Panel,1"],
      ["agenda final --list agenda draft", "1,Opening,2"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Bob", "Panel: Ada"],
  ],
  [
    "Or both count",
    [
      ["registrations", ADA, BOB],
      ["agenda draft", "1,Opening,1"],
      ["agenda final --list new", "1,Opening,2"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Ada Bob"],
  ],
  [
    "So do two that each count from 1",
    [
      ["agenda of talks", "1,Opening,"],
      ["agenda of workshops --list new", "1,Drawing,"],
      ["agenda of talks", "1,Welcome,"],
    ],
    ["Drawing:", "Welcome:"],
  ],
  // Who goes.
  [
    "Rows that are missing take nobody out, nor off the stage",
    [
      ["registrations", ADA, BOB],
      ["agenda", "1,Opening,1", "2,Panel,2"],
      ["registrations", BOB],
      ["agenda", "2,Panel,2"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Ada", "Panel: Bob"],
  ],
  [
    "Whom somebody has put on stage here stays when the list drops its own speaker",
    [
      ["registrations", ADA, BOB],
      ["agenda", "1,Opening,1"],
      "Bob speaks at the Opening",
      ["agenda", "1,Opening,"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Bob"],
  ],
  [
    "Who cancels goes, though another list still has them",
    [
      ["registrations", ADA, BOB],
      ["members", "Ada,Berg,ada@x.org"],
      ["registrations", `${ADA},off`, BOB],
      ["members", "Ada,Berg,ada@x.org"],
    ],
    ["Bob Dahl bob@x.org"],
  ],
  [
    "Whom somebody has taken out here stays out, though the lists still have them",
    [
      ["registrations", ADA, BOB],
      ["speakers", ADA],
      "Ada is taken out",
      ["registrations", ADA, BOB],
      ["speakers", ADA],
    ],
    ["Bob Dahl bob@x.org"],
  ],
  [
    "Who cancels goes also where the system has forgotten the name",
    [
      ["registrations", ADA, BOB],
      ["registrations", "1,Deleted,User,x1@x.org,off", BOB],
    ],
    ["Bob Dahl bob@x.org"],
  ],
  [
    "Who is back takes their places again as soon as the other lists come",
    [
      ["registrations", ADA, BOB],
      ["registrations", `${ADA},off`, BOB],
      ["agenda", "1,Opening,1"],
      ["registrations", ADA, BOB],
      ["agenda", "1,Opening,1"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", "Opening: Ada"],
  ],
  [
    "Who has registered again by themselves stays, though the list goes on calling them off",
    [["registrations", ADA, BOB], ["registrations", `${ADA},off`, BOB], "Ada signs up"],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org"],
  ],
  [
    "Who has two tickets stays by the other one",
    [
      ["registrations", ADA, "2,Ada,Berg,ada@x.org", "3,Bob,Dahl,bob@x.org"],
      ["registrations", `${ADA},off`, "2,Ada,Berg,ada@x.org", "3,Bob,Dahl,bob@x.org"],
    ],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org"],
  ],
  [
    "And goes when both are cancelled",
    [
      ["registrations", ADA, "2,Ada,Berg,ada@x.org", "3,Bob,Dahl,bob@x.org"],
      ["registrations", `${ADA},off`, "2,Ada,Berg,ada@x.org,off", "3,Bob,Dahl,bob@x.org"],
    ],
    ["Bob Dahl bob@x.org"],
  ],
  [
    "A speaker and a booth's staff who cancel their tickets stay as long as they have their part",
    [
      ["registrations", ADA, BOB],
      ["agenda", "1,Opening,1"],
      ["exhibitors", "1,Kelp,2"],
      ["registrations", `${ADA},off`, `${BOB},off`],
      ["exhibitors", "1,Kelp,"],
      ["registrations", `${ADA},off`, `${BOB},off`],
    ],
    ["Ada Berg ada@x.org", "Opening: Ada", "Kelp:"],
  ],
  [
    "No list takes out who looks after the event",
    [["registrations", ADA, BOB], "Ada administers", ["registrations", `${ADA},off`, BOB]],
    ["Ada Berg ada@x.org", "Bob Dahl bob@x.org", `fails: ${ADA},off`],
  ],
];

/** An event with the lists that come to it. */
async function startEvent() {
  // Swallows what is logged while a case runs, so that it does not drown the results of the tests.
  vi.spyOn(console, "log").mockReturnValue(undefined);
  const { communityId, rolesIds } = testEvent();
  // Lookups that spread this see only what has not been removed, which is why somebody who has
  // cancelled has no line in the outcome.
  const scope = { communityId, removedAt: null };
  const { accountId = "" } = getCollection("communities").findOne(communityId) ?? {};
  const profiles = getCollection("people-profiles");
  const jobs = getCollection("import-jobs");
  // Tells the stage from the audience in `read`, and is the role that "speaks at the" gives.
  const [speaker = ""] = rolesIds("speaker");
  // One holder for the whole case. The server asks for the text at each request, so `bring` only
  // replaces it, and the address stays the same for one file after another. What tells the lists
  // apart is therefore the file name in the job.
  const file = { text: "" };
  const { root } = await startOutsideSystem(() => file.text);
  /** Who has had an account first, and why rows were not imported, by their files. */
  const firstNames = new Map<string, string>();
  // A later file of the same name replaces the entry, even with an empty one, so only the last run
  // of each file name shows in the outcome.
  const failures = new Map<string, readonly string[]>();

  // Whoever has the surname "Test" is left out here, and so from the outcome and from the deeds.
  // No person in a case can have that surname.
  const people = (): readonly Profile[] => profiles.find({ ...scope, lastName: { $ne: "Test" } }).fetch();
  const called = (firstName: string): Profile =>
    people().find((profile) => profile.firstName === firstName) ?? expect.fail(`${firstName} is not here`);
  // The address belongs to the user account, which is reached from the profile by way of the
  // person. Somebody without an account or address gives undefined, and their line then ends with
  // the name, as in "Bo Berg".
  const addressOf = ({ personId }: Profile): string | undefined => {
    const { userId } = getCollection("people").findOne(personId) ?? {};
    return getCollection("users").findOne(userId ?? "")?.emails?.[0]?.address;
  };
  // Sorted by name, so that the outcome does not hang on the order in which memberships are found.
  // A person without a present profile gives undefined, which sorts last and joins as nothing: Ada
  // and such a person read "Ada " with a space at the end, which does not equal "Ada".
  const firstNamesOf = (ids: readonly (string | undefined)[]): readonly (string | undefined)[] =>
    sortBy(ids.map((personId) => profiles.findOne({ ...scope, personId: personId ?? "" })?.firstName));
  // Finds a session by its exact title, so a deed at a session has to come after the file that
  // brings it; otherwise the case fails with the title as its message.
  const session = (name = "") =>
    getCollection("meetings").findOne({ ...scope, name })?._id ?? expect.fail(name);

  // Takes a file through the same way as a real job: text, queued job, run, and then the job's own
  // record of how it went. The counts that it answers are used only when the files are repeated;
  // during the steps nobody looks at them.
  async function bring([named, ...rows]: readonly [string, ...string[]]): Promise<object> {
    // "agenda final --list agenda draft" gives the name "agenda final" and the list "agenda
    // draft". Without the option `list` is undefined, and the job then has no such field at all.
    const [name = "", list] = named.split(" --list ");
    // The beginning of the name is enough, so "agenda v2 (1)" gets the columns of `agenda`. The
    // first fit counts: no key in `LISTS` may be the beginning of another one.
    const [dataModelName, columns] =
      Object.entries(LISTS).find(([start]) => name.startsWith(start))?.[1] ?? [];
    // Only the commas of the heading remain: "Id,First,Last,Mail,State" becomes four of them.
    const commas = columns?.replace(/[^,]/g, "") ?? "";
    // Fills short rows up to the width of the heading. `ADA` has three commas of four, so one is
    // added and "State" is empty. Commas within quotes count as well: '1,Dinner,"1,2"' has three
    // where the heading has two, and gets none. That does no harm while the quoted cell is the
    // last column and the row is otherwise complete.
    file.text = [columns, ...rows.map((row) => row + commas.slice(row.replace(/[^,]/g, "").length))].join(
      "\n",
    );
    // The removal settings are the same for all lists, though only `registrations` has a "State"
    // column. A file whose name begins with none of the lists fails the case here, before anything
    // is imported.
    const id = jobs.insert({
      communityId,
      dataModelName: dataModelName ?? expect.fail(name),
      dataSource: "FileUpload",
      status: "queued",
      fileInfo: { fileType: "CSV", fileUrl: root, fileName: `${name}.csv`, ...(list && { list }) },
      fieldMappings: { mappings: dataModelName && FIELDS[dataModelName] },
      importSettings: {
        applyRemoveCriteria: true,
        removeCriteriaFieldName: "State",
        removeCriteriaCheckOperation: "equals",
        removeCriteriaFieldValue: "off",
      },
    });
    // The signal is never aborted, so the import is not stopped halfway, and the job can be read
    // as soon as this has resolved.
    await runImport(id, { signal: new AbortController().signal });
    const { status, lastRunId, lastRunSummary } = jobs.findOne(id) ?? expect.fail();
    // Limited to the run that has just ended; the logs of earlier files would otherwise count
    // again.
    const failed = getCollection("import-run-logs").find({ importRunId: lastRunId, errored: true }).fetch();
    failures.set(
      name,
      status === "completed"
        ? failed.map(({ inputRow }) => `fails: ${Object.values(inputRow).filter(Boolean).join()}`)
        : [`refused: ${name}`],
    );
    // Noted after each import, and only the first time that a person is seen. When the account of
    // "Guest One" becomes Ada's, "Guest" stays here, and `read` can tell that she has taken over
    // an account and not got a new one.
    for (const { personId, firstName = "" } of people())
      if (!firstNames.has(personId)) firstNames.set(personId, firstName);
    // A run without a summary, or without one of the counts, counts as no change.
    const { addedCount = 0, updatedCount = 0, removedCount = 0 } = lastRunSummary ?? {};
    return { name, addedCount, updatedCount, removedCount };
  }

  // Writes to the profile directly and not through an import, as the app would when somebody does
  // something themselves.
  const change = ({ _id }: Profile, fields: Readonly<Fields>): void =>
    void profiles.update(_id, { $set: fields }, { communityId });
  const signUp = (firstName: string, lastName: string): void =>
    void findOrCreatePersonProfile(
      { email: `${firstName.toLowerCase()}@x.org`, accountId, communityId },
      { firstName, lastName },
    );
  // The keys are the words between the name and the place in a step, exactly as `act` cuts them
  // out. People are looked up by the first name that they have at that moment, and the first match
  // counts, so somebody whom a deed is about needs a first name of their own.
  const deeds: Readonly<Record<string, (name: string, place: string) => void>> = {
    "signs in": (name) => change(called(name), { "membership.firstSignedInAt": new Date() }),
    "signs up": (name) => signUp(name, "Berg"),
    "is let in": (name) => change(called(name), { "membership.checkedInEventAt": new Date() }),
    "is scanned": (name) => {
      // No booth has to exist for this: `wasThere` looks for a lead by the person alone.
      const lead = { type: "ACTIVE", scannedCount: 1, organizationId: communityId } as const;
      getCollection("leads").insert({ ...lead, communityId, personId: called(name).personId });
    },
    "comes to the": (name, place) => {
      // Only changes a seat that is there already, so a booking must have come first. The time of
      // entry is what makes `wasThere` true, and so Tim gets an account of his own and not Cleo's.
      const seat = { communityId, meetingId: session(place), personId: called(name).personId };
      getCollection("meetings-memberships").update(seat, { $set: { checkedInAt: new Date() } });
    },
    "is taken out": (name) => void profiles.remove({ _id: called(name)._id, communityId }),
    // `holdsOffice` goes by this flag, among others, and an account whose holder has an office
    // counts as used.
    administers: (name) => change(called(name), { "membership.isAdmin": true }),
    moves(name) {
      const { userId } = getCollection("people").findOne(called(name).personId) ?? {};
      const emails = [{ address: `${name.toLowerCase()}@home.org`, verified: true }];
      getCollection("users").update(userId ?? "", { $set: { emails } });
    },
    "joins the": (name, place) => {
      // Has to come first, since `called` fails the case for somebody who has no profile yet.
      signUp(name, "Kaya");
      const { personId } = called(name);
      // No role is given, and `read` puts whoever lacks the speaker's role in brackets: "Panel:
      // Bob (Cem)".
      getCollection("meetings-memberships").insert({ communityId, meetingId: session(place), personId });
    },
    "speaks at the": (name, place) =>
      updateMemberships(
        session(place),
        { communityId, _peopleRoles: { [called(name).personId]: { rolesIds: [speaker] } } },
        true,
      ),
  };

  return {
    bring,
    // Unlike `bring` this is done when it returns, so the next step can build on it without
    // waiting.
    act(deed: string): void {
      // "Cleo comes to the Dinner" gives "Cleo", "comes to the" and "Dinner". The middle part
      // takes only small letters and spaces, so a capital begins the place, which must be a single
      // word. "Ada signs in" has no place and leaves it empty. A step that does not fit has no
      // deed, and the next line fails the case with its text.
      const [, name = "", what = "", place = ""] = /^(\w+) ([a-z ]+?)(?: ([A-Z]\w+))?$/.exec(deed) ?? [];
      (deeds[what] ?? expect.fail(deed))(name, place);
    },
    /** What an organiser sees. */
    read(): readonly string[] {
      const members = people().map((profile) => {
        const { firstName = "", lastName } = profile;
        // Somebody who has come by a deed, with no import after it, is not in the map and counts
        // as never renamed.
        const former = firstNames.get(profile.personId) ?? firstName;
        const name = [firstName, lastName, addressOf(profile)].filter(Boolean).join(" ");
        return former === firstName ? name : `${name}, who was ${former}`;
      });
      const sessions = getCollection("meetings")
        .find(scope)
        .map(({ _id: meetingId, name }) => {
          const all = getCollection("meetings-memberships").find({ meetingId }).fetch();
          // Goes through the memberships twice, first for those with the speaker's role and then
          // for the others, so each of them stands in exactly one of the two texts.
          const [onStage, coming] = [true, false].map((isSpeaker) =>
            firstNamesOf(
              all.flatMap(({ personId, rolesIds = [] }) =>
                rolesIds.includes(speaker) === isSpeaker ? [personId] : [],
              ),
            ).join(" "),
          );
          // Empty parts drop out: a session without anybody reads "Coffee:", and without an
          // audience there are no empty brackets.
          return [`${name}:`, onStage, coming && `(${coming})`].filter(Boolean).join(" ");
        });
      const booths = getCollection("organizations-profiles")
        .find(scope)
        .map(({ organizationId, name }) => {
          // Whatever role they have there, members of the organization in this event count as its
          // staff.
          const staff = getCollection("organizations-memberships").find({ communityId, organizationId });
          return [`${name}:`, ...firstNamesOf(staff.map(({ personId }) => personId))].join(" ");
        });
      // Failures follow in the order in which their files first came, since a map keeps the place
      // of a key whose value is replaced.
      return [...sortBy(members), ...sortBy(sessions), ...sortBy(booths), ...[...failures.values()].flat()];
    },
  };
}

// Only the first part of a case goes into the title, so a failing test is named by its course of
// events.
test.each(CASES)("%s", async (_course, steps, outcome) => {
  const event = await startEvent();
  /** The last file of each list, as it comes the next night. */
  const last = new Map<string, readonly [string, ...string[]]>();
  // One step has to end before the next begins: a file that came too early would find neither the
  // people nor the notes that it builds on.
  for (const step of steps) {
    if (typeof step === "string") event.act(step);
    else {
      await event.bring(step);
      const [named, ...rows] = step;
      const [name = "", place = ""] = named.split(" --list ");
      // A list whose place another file has taken does not come again, or it would bring its old
      // speakers back. After "agenda final --list agenda draft" the draft is dropped. With "--list
      // new" there is normally nothing of that name to drop, and both files stay.
      last.delete(place);
      // Cuts the name at a date or version: "agenda 2027-04-01" and "agenda v2 (1)" are both kept
      // as "agenda", and only the later one comes again. The option --list is not kept, so the
      // repeated file has to find its list by its name alone.
      last.set(name.replace(/ (v?\d).*/, ""), [name, ...rows]);
    }
  }
  // Compared before the files are repeated as well, so that a wrong outcome of the steps is not
  // mistaken for a change made by the repetition.
  expect(event.read()).toEqual(outcome);
  // Only files are repeated, not deeds. Ada, who has signed up again by herself, must therefore
  // outlast the same row that called her off before.
  for (const file of last.values())
    expect(await event.bring(file)).toMatchObject({ addedCount: 0, updatedCount: 0, removedCount: 0 });
  // The counts do not show which rows fail or who sits where, so the lines are compared once more.
  expect(event.read()).toEqual(outcome);
});
