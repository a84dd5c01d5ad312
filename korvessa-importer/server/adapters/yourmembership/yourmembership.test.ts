/*
 * Tests the YourMembership adapter against a local server. The agenda is read through the
 * registered integration, so its lookup and the encrypted settings take part, while the profile
 * functions are called directly. The answers come from tables keyed by method and argument, and
 * start checks the credentials of a call before it looks there. A test can start a second server
 * under the same name, and later calls then go to that one.
 */
import { xmlToJson } from "korvessa-importer/server/adapters/common/xml";
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { getProfile } from "korvessa-importer/server/adapters/yourmembership/api-wrappers/get-profile";
import { getProfileId } from "korvessa-importer/server/adapters/yourmembership/api-wrappers/get-profile-id";
import { textOf } from "korvessa-utilities/common/operation";
import { get } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

/**
 * The passcode holds characters that XML reserves, so a call passes only if they are encoded when
 * it is written.
 */
const access = { apiKey: "key", saPasscode: "<pass&code>" };
const settings = { ...access, eventId: "7" };

/**
 * The name is sent with an encoded ampersand and expected back as a plain one.
 */
const session = (id: number) => `<Session><ID>${id}</ID><Name>Talk &amp; tea ${id}</Name></Session>`;
/**
 * The member is given as a whole element or as nothing, so a registration without a member can be
 * written too.
 */
const registration = (id: string, member: string, ...sessions: number[]) =>
  `<RegistrationID>${id}</RegistrationID>${member}<Sessions>${sessions.map(session).join("")}</Sessions>`;

/**
 * Session 3 belongs to both registrations, session 99 is not among the event's own, and b has no
 * member. The expected records rest on these three cases.
 */
const EVENT = {
  "Sa.Events.Event.Get 7": `<UngroupedSessions>${session(1)}</UngroupedSessions><SessionGroups>
    <SessionGroup>${session(2)}${session(3)}</SessionGroup><SessionGroup>${session(4)}</SessionGroup></SessionGroups>`,
  "Sa.Events.Event.Registrations.GetIDs 7":
    "<RegistrationID>a</RegistrationID><RegistrationID>b</RegistrationID>",
  "Sa.Events.Event.Registration.Get a": registration("a", "<MemberID>m</MemberID>", 1, 3, 99),
  "Sa.Events.Event.Registration.Get b": registration("b", "", 3),
};

/** Answers by the method and its first argument; what it does not know, with an error code. */
const start = (answers: Readonly<Record<string, string>>, unknown = "406") =>
  startOutsideSystem(({ body }) => {
    const sent = get(xmlToJson(body), "YourMembership");
    const text = (path: string): string | undefined => textOf(get(sent, path), "_text");
    if (text("ApiKey") !== "key" || text("SaPasscode") !== "<pass&code>" || text("Version") !== "2.30")
      throw new Refusal(403);
    const method = String(get(sent, "Call._attributes.Method"));
    // The first of these elements that the call carries is its argument. The Status sent with the
    // list of ids is not part of the key.
    const [argument] = ["EventID", "RegistrationID", "Email", "ID"].flatMap(
      (name) => text(`Call.${name}`) ?? [],
    );
    // An answer that is known but empty still gets the code 0. Only a missing key gets the other
    // code, by default 406, which the adapter accepts as a success as well.
    const answer = answers[`${method} ${argument}`];
    return `<?xml version="1.0"?><YourMembership_Response><ErrCode>${answer === undefined ? unknown : 0}</ErrCode>
      <${method}>${answer ?? ""}</${method}></YourMembership_Response>`;
  }, "yourmembership");

const read = (given = {}) => fetchFrom("YOURMEMBERSHIP", "Agenda", { settings: { ...settings, ...given } });

test("an event's sessions name who has registered for them", async () => {
  await start(EVENT);
  const { jsonArray } = await read();
  const empty = { Description: null, "Seat Limit": null, "Start Date Time": null, "End Date Time": null };
  expect(jsonArray).toStrictEqual([
    { Id: "1", Name: "Talk & tea 1", ...empty, "Registration Ids": ["a"], "Member Ids": ["m"] },
    { Id: "2", Name: "Talk & tea 2", ...empty },
    { Id: "3", Name: "Talk & tea 3", ...empty, "Registration Ids": ["a", "b"], "Member Ids": ["m"] },
    { Id: "4", Name: "Talk & tea 4", ...empty },
  ]);
});

test("an event without sessions is empty; refusals, error codes and no answer fail the import", async () => {
  // Nothing is known here, so the calls get 406 and an empty element, which reads as no sessions
  // and no registrations.
  await start({});
  expect((await read()).jsonArray).toEqual([]);
  await expect(read({ apiKey: "old" })).rejects.toThrow("Received status 403 - Forbidden");
  // The list still names b, but the call for b itself is answered with 998.
  const { "Sa.Events.Event.Registration.Get b": _, ...others } = EVENT;
  await start(others, "998");
  await expect(read()).rejects.toThrow(/^Failed to get registration .*error code 998 back/);
  // This answer has the status 200 and no body, so it passes the check of the status and fails at
  // that of the length.
  await startOutsideSystem(() => "", "yourmembership");
  await expect(read()).rejects.toThrow("No response was received.");
});

test("a registration that was deleted since the list has named it is passed over", async () => {
  const { "Sa.Events.Event.Registration.Get b": _, ...others } = EVENT;
  const ids = ["a", "b"].map((id) => `<RegistrationID>${id}</RegistrationID>`);
  // The first list names both registrations, the second only a, as if b had been deleted in
  // between.
  const lists = [ids.join(""), ids[0] ?? ""];
  const answers = {
    ...others,
    // As a getter it gives the next list at each call. It has to stand after the spread, which
    // would otherwise put the fixed list back.
    get "Sa.Events.Event.Registrations.GetIDs 7"() {
      return lists.shift() ?? "";
    },
  };
  // The adapter doesn't accept 409 as a success, so reading b fails before it is passed over.
  await start(answers, "409");
  expect((await read()).jsonArray[2]).toMatchObject({ Id: "3", "Registration Ids": ["a"] });
});

test("members are found by their address, with their answers to the organization's questions", async () => {
  // Without values it writes an empty Values element, which is read as null, as for Size.
  const answer = (code: string, ...values: string[]) =>
    `<CustomFieldResponse FieldCode="${code}"><Values>${values
      .map((value) => `<Value>${value}</Value>`)
      .join("")}</Values></CustomFieldResponse>`;
  // The key holds the plain address, so its ampersand must survive the call. Two ids are answered,
  // and the first one counts. The last custom answer has no code and must not show up in the
  // record.
  await start({
    "Sa.People.Profile.FindID a&b@example.org": "<ID>m</ID><ID>n</ID>",
    "Sa.People.Profile.Get m": `<Title>Dr</Title><EmpCity>Rome</EmpCity><EmpLocation/><EmpCountry>Italy</EmpCountry>
      <CustomFieldResponses>${answer("Tags", "a", "", "b")}${answer("Diet", "Vegan")}${answer("Size")}
      <CustomFieldResponse><Values><Value>x</Value></Values></CustomFieldResponse></CustomFieldResponses>`,
    "Sa.People.Profile.Get n": "",
  });
  expect(await getProfileId(access, "a&b@example.org")).toBe("m");
  expect(await getProfileId(access, "nobody@example.org")).toBeNull();
  expect(await getProfile("m", access)).toEqual({
    Tags: "a, b",
    Diet: "Vegan",
    Size: null,
    Title: "Dr",
    Employer: null,
    EmployerAddress: "Rome, Italy",
    email: "",
  });
  // An empty profile still has the fixed columns, with an empty text for the address and the
  // e-mail and null for the others.
  expect(await getProfile("n", access)).toEqual({
    Title: null,
    Employer: null,
    EmployerAddress: "",
    email: "",
  });
});
