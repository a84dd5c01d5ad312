import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { listEvents } from "korvessa-importer/server/adapters/testing/list-events";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { hmac } from "korvessa-vendor/crypto";
import { expect, test } from "vitest";

const ANSWERS: Readonly<Record<string, string>> = {
  sessions: "sessionid,sessiontitle,roomname,i6\n1,Opening,,Hall\n2,Closing,,\n",
  speakers: `sessionid,userid,role,firstname,registrationid
1,10,Presenter and Co-author,Ada,
1,11,"Submitter, Presenter",,
1,12,Chair,,
`,
  attendees: "userid,registrationid,firstname,role\n10,R1,Augusta,Member\n99,R2,Lee,\n",
  users: "uid,femail,fname,hdr5\n10,ada@example.org,Ada,Wrote programs\n11,kim@example.org,Kim,\n",
  usersCusts: "uid,icustom41\n10,Numbers\n",
  events: "eventid,name\n7,Congress\n",
};

/** Checks the signatures of both addresses as the service does. */
const startSocious = () =>
  startOutsideSystem(({ path, query }) => {
    const { action = "", timestamp = "", eventid, id, eventId, apikey, signature } = query;
    const isOfUsers = path === "/users";
    const secret = isOfUsers ? "user secret" : "event secret";
    const signed = `${eventid ?? id ?? eventId}${action}${timestamp}`;
    if (apikey !== (isOfUsers ? undefined : "key") || signature !== hmac("sha256", signed, secret))
      throw new Refusal(403, "Wrong signature");
    // Nobody has changed their account of late.
    return isOfUsers && query["updated"] !== undefined ? "uid,femail\n" : ANSWERS[action];
  });

async function start() {
  const { root, requests } = await startSocious();
  const settings = {
    baseUrl: `${root}/events`,
    apiKey: "key",
    apiSecret: "event secret",
    eventId: "42",
    userBaseUrl: `${root}/users`,
    userApiSecret: "user secret",
  };
  return { settings, requests };
}

test("sessions name their speakers by the first role that counts", async () => {
  const { settings, requests } = await start();
  const hour = 60 * 60 * 1000;
  const { jsonArray } = await fetchFrom("SOCIOUS", "Agenda", {
    settings,
    afterDate: new Date(Date.now() - 36 * hour),
  });
  expect(jsonArray).toMatchObject([
    {
      "Session Title": "Opening",
      "Room Name": "Hall",
      Track: null,
      "All Speaker IDs": ["10", "11", "12"],
      "Submitter IDs": ["11"],
      "Presenter IDs": ["10"],
      "Co-author IDs": null,
    },
    { "Session Title": "Closing", "Room Name": null, "All Speaker IDs": [], "Submitter IDs": null },
  ]);
  expect(requests.map(({ query }) => query["updated"])).toEqual(["2", "2"]);
});

test("people are attendees and speakers, with what their accounts say", async () => {
  const { settings, requests } = await start();
  const { jsonArray } = await fetchFrom("SOCIOUS", "People", { settings });
  expect(jsonArray).toHaveLength(5);
  expect(jsonArray).toMatchObject([
    {
      "Event External ID": "R1",
      "Membership ID": "10",
      Email: "ada@example.org",
      "First Name": "Augusta",
      Biography: "Wrote programs",
      Role: "Member",
      "Teaching interests": "Numbers",
    },
    { "First Name": "Lee", Email: null, Role: "" },
    { "Membership ID": "10", "First Name": "Ada" },
    { "Membership ID": "11", "First Name": "Kim" },
    {},
  ]);
  expect(requests.every(({ query }) => query["updated"] === undefined)).toBe(true);
  const changed = await fetchFrom("SOCIOUS", "People", { settings, afterDate: new Date() });
  expect(changed.jsonArray).toEqual(jsonArray);
});

test.each([
  ["nothing", "", "nothing"],
  ["a page", "<html>Closed</html>", "Closed"],
  ["half a table", "sessionid,sessiontitle\n1,Opening\n2", "incomplete"],
])("%s instead of a table fails", async (_what, answer, detail) => {
  const { settings } = await start();
  const { root } = await startOutsideSystem(() => answer);
  const read = fetchFrom("SOCIOUS", "Agenda", { settings: { ...settings, baseUrl: root } });
  await expect(read).rejects.toMatchObject({ detail: expect.stringContaining(detail) });
});

test("the account's events can be listed, and a wrong secret fails", async () => {
  const { settings } = await start();
  expect(await listEvents("SOCIOUS", settings)).toEqual([{ eventid: "7", name: "Congress" }]);
  const read = (given: object) => fetchFrom("SOCIOUS", "Agenda", { settings: { ...settings, ...given } });
  await expect(read({ apiSecret: "old" })).rejects.toMatchObject({
    detail: expect.stringContaining("Wrong signature"),
  });
});
