/*
 * Fetches calendar files in two steps: the method answers with a URL, and its path is then
 * requested from a local test web server. The tests look at which meetings a file holds, how
 * names, texts and times are written, and when an address stops working. They share one event and
 * leave their meetings in it, so their order counts: the whole agenda is read first, and each
 * later file belongs to a person who has no meetings from earlier tests.
 */
import { afterAll, expect, test } from "vitest";
import { pathOfAgenda } from "korvessa-api/api/meetings/calendar-file";
import "korvessa-api/api/meetings/methods/ics";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { doubtOwner, keepForOwner, leaveToOwner } from "korvessa-platform/accounts/owner";
import { startTestWebServer } from "korvessa-platform/web/testing-server";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { toAddress } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(async () => {
  await event.stop();
});
event.openToAll();

const { COMMUNITIES, MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, USERS } = COLLECTIONS_NAMES;
const { communityId, people } = event;
const address = await startTestWebServer();
const ask = (path: string) => fetch(address + path);
event.change(COMMUNITIES, communityId, { name: "Fair", domain: "fair.example" });

/**
 * Lasts one hour from the given hour in UTC, so 9 means 09:00 to 10:00. `fields` comes last and
 * can override this.
 */
const meet = (name: string, hour: number, fields: object = {}) =>
  event.store(MEETINGS, {
    communityId,
    name,
    startsAt: new Date(Date.UTC(2030, 0, 1, hour)),
    _endsAt: new Date(Date.UTC(2030, 0, 1, hour + 1)),
    ...fields,
  });

/** The file that somebody gets from the address that they were told. */
async function download(role: Role | undefined, argument: object): Promise<string> {
  const client = await event.connect(role);
  const { result } = await client.call("meetings/meetings#ics", { communityId, ...argument });
  const url = new URL(textOf(result, "url") ?? "");
  // The host is the community's own domain, which does not lead to the test server, so only the
  // path is used for the request.
  expect(url.host).toBe("fair.example");
  const answer = await ask(url.pathname);
  expect(answer.headers.get("content-type")).toContain("text/calendar");
  return answer.text();
}

/**
 * Lines in the file end with a carriage return and a line feed. The pattern asks for the return
 * but keeps it out of the name.
 */
const names = (file: string) => [...file.matchAll(/^SUMMARY:(.*)\r$/gm)].map(([, name]) => name);

test("a calendar takes the whole agenda, or the caller's own with their private meetings", async () => {
  // Holds what is awkward to write: a semicolon and a comma, two paragraphs, a control character,
  // and long runs with letters and an emoji of several bytes.
  const description = `<p>Ships; cranes, ${"and ".repeat(30)}more</p><p>Bring a hat\u000b${"Übergröße 🎩 ".repeat(20)}</p>`;
  meet("Keynote", 9, { description });
  meet("Cancelled", 10, { canceledAt: new Date() });
  const lunch = meet("Lunch", 12, { isPrivate: true });
  const { personId } = people.member;
  const join = (meetingId: string, fields: object = {}) =>
    event.store(MEETINGS_MEMBERSHIPS, { communityId, meetingId, personId, rolesIds: [], ...fields });
  join(lunch);
  const panel = meet("Panel", 14);
  // Being on the wait list does not drop the session from the member's agenda, but puts a note
  // before its name.
  join(panel, { waitListedAt: new Date() });

  const file = await download(undefined, {});
  expect(names(file)).toEqual(["Keynote", "Panel"]);
  expect(file).toContain("DTSTART:20300101T090000Z\r\nDTEND:20300101T100000Z\r\n");
  // Long lines are folded by a line break and a space. Taking these out again lets a text be found
  // wherever it was broken.
  expect(file.replaceAll("\r\n ", "")).toContain(String.raw`DESCRIPTION:Ships\; cranes\, and and`);
  expect(file.replaceAll("\r\n ", "")).toContain(String.raw`and more\nBring a hat`);
  // The control character between "hat" and the next word is expected to come out as a space.
  expect(file.replaceAll("\r\n ", "")).toContain("a hat Übergröße 🎩 Übergröße 🎩");
  // Measured in bytes, not characters: "Ü" takes two and the emoji four, so a line of 75
  // characters could be too long. This needs the file as it was sent, still folded.
  expect(Math.max(...file.split("\r\n").map((line) => Buffer.byteLength(line)))).toBeLessThanOrEqual(75);

  // The keynote is absent, as the member has no membership in it.
  expect(names(await download("member", { myAgenda: true }))).toEqual(["Lunch", "Wait list: Panel"]);
  const { personId: wanted } = people.member;
  // Passing another person's id changes nothing: the caller gets their own agenda, which is still
  // empty here, and not the member's lunch.
  expect(names(await download("otherMember", { myAgenda: true, personId: wanted }))).toEqual([]);
  // The second and third are made by `toAddress` itself, so a proper form is not enough: what the
  // address holds must fit as well.
  for (const address of ["guessed", toAddress("the id of a badge"), toAddress('{"communityId":1}')])
    expect((await ask(`/calendar-files/${address}`)).status).toBe(404);
});

test("a private meeting says so while not both sides have accepted it, and each entry leads to its page", async () => {
  const [mine, theirs] = [people.staff.personId, event.addPerson({}).personId];
  const role = (key: string) => event.store(MEETINGS_ROLES, { communityId, key });
  // Memberships point to roles by id, so each key is stored as a role first.
  const [ACCEPTED, DECLINED, UNRESPONDED] = ["accepted", "declined", "unresponded"].map(role);
  // Gives each person's role by meeting. Only the first has two acceptances; in the last there is
  // nobody else whose answer could be outstanding.
  const meetings = {
    Agreed: { [mine]: ACCEPTED, [theirs]: ACCEPTED },
    Declined: { [mine]: ACCEPTED, [theirs]: DECLINED },
    Unanswered: { [mine]: ACCEPTED, [theirs]: UNRESPONDED },
    "Asked for": { [mine]: UNRESPONDED, [theirs]: ACCEPTED },
    "Time for mails": { [mine]: ACCEPTED },
  };
  let id = "";
  // The position in the list serves as the starting hour, 0 to 4, so the file is expected in the
  // same order.
  for (const [hour, [name, roles]] of Object.entries(meetings).entries()) {
    id = meet(name, hour, { isPrivate: true });
    for (const [personId, roleId] of Object.entries(roles))
      event.store(MEETINGS_MEMBERSHIPS, { communityId, meetingId: id, personId, rolesIds: [roleId] });
  }
  const file = await download("staff", { myAgenda: true });
  expect(names(file)).toEqual([
    "Agreed",
    "Not confirmed: Declined",
    "Not confirmed: Unanswered",
    "Not confirmed: Asked for",
    "Time for mails",
  ]);
  // `id` still holds the last meeting of the loop. The line must end right after it, so the link
  // leads to that very meeting.
  expect(file.replaceAll("\r\n ", "")).toMatch(
    new RegExp(`Join Event:\\\\nhttps?://fair.example/\\S+/${id}\\r`),
  );
});

test("without an end a meeting takes an hour, and without a time its day by the event's clocks", async () => {
  // In January Auckland is 13 hours ahead of UTC, so 11:00 UTC on 2 January is already midnight on
  // the 3rd there. That is why "Some time" falls on 20300103.
  event.change(COMMUNITIES, communityId, { timeZone: "Pacific/Auckland" });
  const mine = (name: string, fields: object): void => {
    const meetingId = event.store(MEETINGS, { communityId, name, isPrivate: true, ...fields });
    const { personId } = people.otherMember;
    event.store(MEETINGS_MEMBERSHIPS, { communityId, meetingId, personId, rolesIds: [] });
  };
  mine("Open end", { startsAt: new Date("2030-01-02T09:00Z") });
  // With a date but no time, the entry has a plain day and no end.
  mine("Some time", { startsAt: new Date("2030-01-02T11:00Z"), hasStartDate: true, hasStartTime: false });
  const file = await download("otherMember", { myAgenda: true });
  // The pattern has no capturing groups, so turning a match into a string gives just the matched
  // line.
  expect([...file.matchAll(/^DT(?:START|END).*(?=\r$)/gm)].map(String)).toEqual([
    "DTSTART:20300102T090000Z",
    "DTEND:20300102T100000Z",
    "DTSTART;VALUE=DATE:20300103",
  ]);
});

test("an agenda's address ends for whoever has signed up with somebody's e-mail address once the owner comes", async () => {
  const { userId } = people.staff;
  const email = "chief@fair.example";
  const make = async (): Promise<string> => {
    const url = memberOf(await event.call("staff", "meetings/meetings#ics", { communityId }), "url");
    return new URL(String(url)).pathname;
  };
  const earlier = await make();
  const statuses = async (...paths: string[]) =>
    Promise.all(paths.map(async (path) => (await ask(path)).status));
  // Doubt alone does not end the address. Only keeping the e-mail address for its owner does, two
  // lines on.
  doubtOwner(userId, email);
  expect(await statuses(earlier)).toEqual([200]);
  keepForOwner(userId, email, communityId);
  expect(await statuses(earlier)).toEqual([404]);
  // This path carries the e-mail address that it was mailed to, unlike those that the method hands
  // out.
  const byMail = pathOfAgenda({ communityId, userId, isOwn: true, mailedTo: email });
  event.change(USERS, userId, { emails: [{ address: email, verified: false }] });
  leaveToOwner(userId, email);
  // The earlier address stays dead even after the owner has come, while the mailed one and one
  // made afterwards work.
  expect(await statuses(earlier, byMail, await make())).toEqual([404, 200, 200]);
});
