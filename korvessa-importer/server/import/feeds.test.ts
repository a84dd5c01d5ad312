import { hurry } from "korvessa-importer/server/adapters/testing/hurry";
import {
  BreakOff,
  type Received,
  Refusal,
  startOutsideSystem,
} from "korvessa-importer/server/adapters/testing/outside-system";
import { runImport } from "korvessa-importer/server/import/run-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { seeded } from "korvessa-platform/testing/seeded";
import { sortBy } from "korvessa-vendor/lodash";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";

const HOUR = 3_600_000;

/** Whom an outside system knows, and what they have booked there. */
type Registration = {
  id: string;
  firstName: string;
  /** Few have answered it when the feed is set up. */
  company?: string;
  isCancelled: boolean;
  sessions: string[];
  changedAt: number;
};

const SESSIONS = ["1", "2", "3"];

/** People who register, change their mind and cancel at any time, also while somebody reads their list. */
class OutsideEvent {
  readonly registrations: Registration[] = [];
  readonly #random: ReturnType<typeof seeded>;
  /** Their clock goes after ours. */
  readonly #isLateBy = HOUR / 2;

  constructor(seed: number) {
    this.#random = seeded(seed);
  }

  live(): void {
    const { below, chance, pick } = this.#random;
    const changedAt = Date.now() - this.#isLateBy;
    if (this.registrations.length === 0 || chance(0.4)) {
      const id = String(this.registrations.length + 1);
      const sessions = SESSIONS.filter(() => chance(0.3));
      this.registrations.push({ id, firstName: `Ada ${id}`, isCancelled: false, sessions, changedAt });
      return;
    }
    const one = pick(this.registrations);
    one.changedAt = changedAt;
    if (chance(0.2)) one.isCancelled = !one.isCancelled;
    else if (chance(0.3)) one.company = `Company ${below(9)}`;
    else if (chance(0.5)) one.firstName = `Ada ${below(99)}`;
    else one.sessions = SESSIONS.filter(() => chance(0.3));
  }

  /** What happens before the system answers. It may not answer at all. */
  interfere(): void {
    const { chance } = this.#random;
    if (chance(0.05)) this.live();
    if (chance(0.03)) throw new Refusal(429, "", { "retry-after": "30" });
    if (chance(0.03)) throw new Refusal(503);
    if (chance(0.03)) throw new BreakOff();
  }

  changedSince = (since: number): Registration[] =>
    this.registrations.filter(({ changedAt }) => changedAt > since);

  in = (session: string): Registration[] =>
    this.registrations.filter(({ isCancelled, sessions }) => !isCancelled && sessions.includes(session));
}

type System = Readonly<{
  dataSource: string;
  settings?: Fields;
  /** What the event has of the connection. */
  connection?: Fields;
  address: string;
  answer: (event: OutsideEvent, request: Received, root: () => string) => unknown;
  people: Fields;
  cancelled: readonly [column: string, value: string];
  agenda?: Fields;
}>;

/** Its lists have offsets, and say little: who somebody is, is asked one by one. */
const aventri: System = {
  dataSource: "aventri",
  address: "aventri",
  settings: { accountId: "a", accountKey: "k", eventId: "e" },
  answer(event, { path, query }) {
    const name = path.replace("/api/v2/", "").replace(".json", "");
    if (name === "global/authorize") return { accesstoken: "t" };
    if (name === "ereg/listSpeakers") return [];
    if (name === "ereg/listSessions") return SESSIONS.map((id) => ({ sessionid: id, name: `Session ${id}` }));
    if (name === "ereg/getSession") return { sessiondate: "2030-05-02", starttime: "09:00:00" };
    if (name === "ereg/listAttendees") {
      const since = Date.parse(`${query["lastmodified-gt"]?.replace(" ", "T")}Z`);
      const from = Number(query["offset"]);
      return event
        .changedSince(since)
        .slice(from, from + Number(query["limit"]))
        .map(({ id }) => ({ attendeeid: id }));
    }
    const one = event.registrations.find(({ id }) => id === query["attendeeid"]);
    if (!one) throw new Refusal(404);
    return {
      email: `p${one.id}@example.org`,
      firstName: one.firstName,
      status: one.isCancelled ? "Cancelled" : "Confirmed",
      ...(one.company && { responses: [{ fieldname: "employer", response: one.company }] }),
      sessions: one.isCancelled ? [] : one.sessions.map((sessionid) => ({ sessionid })),
    };
  },
  people: { employer: "companyName" },
  cancelled: ["status", "Cancelled"],
  agenda: { "Accepted event external ids": "people.attendee" },
};

/** Each page names the next one. */
const salesforce: System = {
  dataSource: "salesforce-dunvorra",
  address: "salesforceLogin",
  settings: { eventId: "e" },
  connection: {
    salesforceIntegration: { connectorName: "salesforce-dunvorra", refreshToken: "r", accessToken: "t" },
  },
  answer(event, { path, query }, root) {
    if (path.endsWith("/token")) return { access_token: "t", instance_url: root() };
    const [asked = "", from = "0"] = path.endsWith("/query")
      ? [query["q"]]
      : JSON.parse(Buffer.from(path.split("/").at(-1) ?? "", "base64url").toString());
    const since = Date.parse(/LastModifiedDate > (\S+)/.exec(asked)?.[1] ?? "1970-01-01");
    const all = asked.includes("FROM Session__c")
      ? SESSIONS.map((Id) => ({
          ...{ Id, Name: `Session ${Id}`, Session_Date_Time__c: "2030-05-02", Time__c: "9:00 AM - 10:00 AM" },
          ...(asked.includes("FellowAttendees__r") && {
            FellowAttendees__r: {
              records: event
                .in(Id)
                .map(({ id }) => ({ Constituent_Attendee__r: { Contact__r: { Id: id } } })),
            },
          }),
        }))
      : asked.includes("FROM Partner")
        ? []
        : event.changedSince(since).map(({ id, firstName, company, isCancelled }) => ({
            Id: `a${id}`,
            Status__c: isCancelled ? "Cancelled" : "Coming",
            Coach__c: company ?? null,
            Contact__r: { Id: id, FirstName: firstName, Email: `p${id}@example.org` },
          }));
    const start = Number(from);
    const next = Buffer.from(JSON.stringify([asked, String(start + 5)])).toString("base64url");
    const isDone = start + 5 >= all.length;
    return {
      records: all.slice(start, start + 5),
      done: isDone,
      ...(!isDone && { nextRecordsUrl: `/services/data/v26.0/query/${next}` }),
    };
  },
  people: { ContactId: "membership.externalId", Id: [], Coach: "companyName" },
  cancelled: ["Status", "cancelled"],
  agenda: { attendees: "people.attendee" },
};

/** Its pages have numbers, and after the last one comes a message. It is always asked for everything. */
const impexium: System = {
  dataSource: "impexium",
  address: "impexium",
  settings: {
    ...{ email: "e", password: "p", appName: "n", appKey: "k", appId: "i", appPassword: "p", eventCode: "E" },
    baseUrl: "",
  },
  answer(event, { path }, root) {
    if (path === "/Api/v1/WebApiUrl") return { uri: `${root()}/sign-in`, accessToken: "t" };
    if (path === "/sign-in") return { appToken: "a", userToken: "u" };
    const from = (Number(path.split("/").at(-1)) - 1) * 5;
    const all = path.includes("Cancellations")
      ? event.registrations
          .filter(({ isCancelled }) => isCancelled)
          .map(({ id }) => ({ id, eventCancellationDate: "2030-01-01" }))
      : event.registrations.map(({ id, firstName, company }) => ({
          ...{ id, firstName, emails: [{ primary: true, address: `p${id}@example.org` }] },
          ...(company && { itemizedCustomFields: [{ caption: "Employer", value: company }] }),
        }));
    return from < all.length ? { dataList: all.slice(from, from + 5) } : { message: "No more" };
  },
  people: { Employer: "companyName" },
  cancelled: ["cancelled", "true"],
};

let event: ReturnType<typeof testEvent>;
beforeEach(() => {
  event = testEvent();
  vi.spyOn(console, "log").mockReturnValue(undefined);
  const { communityId } = event;
  getCollection("profiles-attributes").insert({
    ...{ communityId, collectionName: "people-profiles", name: "companyName", type: "String" },
  });
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  hurry();
});

const jobs = getCollection("import-jobs");

function startFeed(dataModelName: string, { dataSource, settings }: System, mappings: Fields, given: object) {
  const { communityId } = event;
  const feedInfo = { name: dataModelName, dataSource, active: true, dataFeedSettings: settings };
  const fieldMappings = { mappings };
  const job = { communityId, dataModelName, dataSource: "DataFeed", status: "queued" };
  const id = jobs.insert({ ...job, feedInfo, fieldMappings, ...given });
  return async () => {
    await runImport(id, { signal: new AbortController().signal });
    expect(jobs.findOne(id)).toMatchObject({ status: "completed", lastRunSummary: { errorCount: 0 } });
  };
}

const idOf = ({ membership }: Readonly<{ membership?: object }>): string => Object(membership).externalId;

/** Who is in the event, and in which sessions, as the outside system would say it. */
function findThere({ communityId }: typeof event) {
  const people = getCollection("people-profiles")
    .find({ communityId, "membership.externalId": { $exists: true } })
    .fetch();
  const ids = new Map(people.map((profile) => [profile.personId, idOf(profile)]));
  const seats = getCollection("meetings-memberships").find({ communityId }).fetch();
  const nameOf = (meetingId: unknown) => getCollection("meetings").findOne(String(meetingId))?.name;
  return {
    people: sortBy(
      people.map((profile) => [idOf(profile), profile.firstName, Object(profile).companyName ?? ""].join()),
    ),
    seats: sortBy(
      seats.map(({ personId, meetingId }) => `${ids.get(personId ?? "")} in ${nameOf(meetingId)}`),
    ),
  };
}

test.each([
  ["is asked for each person", aventri],
  ["links its pages", salesforce],
  ["numbers its pages", impexium],
])("after weeks the event holds what a system holds that %s", async (_, system) => {
  const outside = new OutsideEvent(Number(process.env["SEED"] ?? 1));
  const started = await startOutsideSystem((request) => {
    outside.interfere();
    return system.answer(outside, request, () => started.root);
  }, system.address);
  if (system.settings && "baseUrl" in system.settings) system.settings["baseUrl"] = started.root;
  if (system.connection) getCollection("communities").update(event.communityId, { $set: system.connection });
  const [removeCriteriaFieldName, removeCriteriaFieldValue] = system.cancelled;
  const importSettings = { applyRemoveCriteria: true, removeCriteriaFieldName, removeCriteriaFieldValue };
  const importPeople = startFeed("People", system, system.people, { importSettings });
  const importAgenda = system.agenda && startFeed("Agenda", system, system.agenda, {});
  for (let time = 0; time < 20; time++) {
    // Nobody has registered when the feed is set up.
    for (let deed = 0; deed < 3 && time > 0; deed++) outside.live();
    await importPeople();
    await importAgenda?.();
    vi.setSystemTime(Date.now() + 5 * HOUR);
  }
  vi.spyOn(outside, "live").mockReturnValue(undefined);
  await importPeople();
  await importAgenda?.();
  const coming = outside.registrations.filter(({ isCancelled }) => !isCancelled);
  const seats = system.agenda
    ? SESSIONS.flatMap((id) => outside.in(id).map((one) => `${one.id} in Session ${id}`))
    : [];
  const there = findThere(event);
  expect(there.people).toEqual(
    sortBy(coming.map(({ id, firstName, company = "" }) => [id, firstName, company].join())),
  );
  expect(there.seats).toEqual(sortBy(seats));
});

test("who is there already comes anew with other settings, and once a day; sessions do so always", async () => {
  vi.setSystemTime("2030-01-01T12:00Z");
  const asked: string[] = [];
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    if (/listAttendees|listSessions/.test(path)) asked.push(query["lastmodified-gt"] ?? "");
    return [];
  }, "aventri");
  const importPeople = startFeed("People", aventri, {}, {});
  await importPeople();
  await importPeople();
  const people = jobs.findOne({ dataModelName: "People" })?._id ?? "";
  jobs.update(people, { $set: { "feedInfo.dataFeedSettings.eventId": "corrected" } });
  await importPeople();
  vi.setSystemTime("2030-01-01T13:00Z");
  await importPeople();
  vi.setSystemTime("2030-01-02T13:00Z");
  await importPeople();
  const ever = "1970-01-01 00:00:00";
  expect(asked).toEqual([ever, "2030-01-01 11:00:00", ever, "2030-01-01 11:00:00", ever]);
  const importAgenda = startFeed("Agenda", aventri, {}, {});
  for (let time = 0; time < 2; time++) await importAgenda();
  expect(asked.slice(5)).toEqual(Array(4).fill(ever));
});
