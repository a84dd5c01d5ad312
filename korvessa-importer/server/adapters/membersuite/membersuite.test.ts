/*
 * Runs the registrant and event feeds against a test SOAP service that computes the expected
 * signature itself. The service chooses its rows by the table named after FROM, and one special
 * event id makes it answer with nothing. The tests cover the order of rows, the quoting, the
 * defaults, the picture addresses, and both a refused and an unreadable answer.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { listEvents } from "korvessa-importer/server/adapters/testing/list-events";
import { startSoapService } from "korvessa-importer/server/adapters/testing/soap-service";
import { Logger } from "korvessa-logs/logger";
import { settings as deployment } from "korvessa-platform/settings";
import { hmac } from "korvessa-vendor/crypto";
import { expect, test, vi } from "vitest";

/**
 * The bytes 200, 1 and 255 are not valid UTF-8, so a key that was turned into text on its way
 * would sign wrongly. The quote in eventId has to be doubled in the query, the one in
 * associationId signed as it is.
 */
const settings = {
  accessKeyId: "key",
  secretAccessKey: Buffer.from([200, 1, 255]).toString("base64"),
  associationId: "as'1",
  eventId: "ev'1",
};

/**
 * Row 10 stands before row 9 on purpose: sorting by number puts 9 first, while sorting as text
 * would keep 10 first.
 */
const PEOPLE = [
  `<ROW_NUMBER>10</ROW_NUMBER><ID>R2</ID><Individual.ID>I2</Individual.ID>`,
  `<ROW_NUMBER>9</ROW_NUMBER><ID>R1</ID><Individual.ID>I1</Individual.ID><Individual.image>a.png</Individual.image>
<Individual.firstName>Ada</Individual.firstName><Fee.name>Member</Fee.name>`,
];
const ROWS: Readonly<Record<string, readonly string[]>> = {
  Association: ["<ROW_NUMBER>1</ROW_NUMBER><partitionKey>7</partitionKey>"],
  Event: ["<ROW_NUMBER>1</ROW_NUMBER><ID>E1</ID><name>Gala</name><isClosed>false</isClosed>"],
  EventRegistration: PEOPLE,
};

/** Checks each call's signature as the service does. */
async function startMembersuite() {
  const service = await startSoapService(
    { ExecuteMSQL: ["msqlStatement"] },
    ({ parameters: { msqlStatement = "" }, header }) => {
      const action = "http://outside.example/service/ExecuteMSQL";
      const key = Buffer.from(settings.secretAccessKey, "base64");
      // The members stand in the order of the header's elements, because the comparison below is
      // between JSON texts.
      const expected = {
        AccessKeyId: "key",
        AssociationId: "as'1",
        Signature: hmac("sha1", `${action}as'1`, key, "base64"),
      };
      // The namespace declaration arrives among the header's members and is set aside, so that
      // only the three signed elements are compared.
      const { "@_xmlns:cmh": _, ...signed } = header["ConciergeRequestHeader"] ?? {};
      if (JSON.stringify(signed) !== JSON.stringify(expected))
        return {
          elements: `<Success>false</Success><Errors><ConciergeError><Message>Wrong</Message></ConciergeError>
<ConciergeError><Message>signature</Message></ConciergeError></Errors>`,
        };
      // The registrant query has a line break between FROM and its table, which the pattern allows
      // for.
      const [, table = ""] = /FROM\s+(\w+)/.exec(msqlStatement) ?? [];
      // Reached through an event id of "closed", this answer has neither Success nor ResultValue.
      // The match heeds case, so isClosed in the event query does not set it off.
      if (msqlStatement.includes("closed")) return { elements: "" };
      const rows = ROWS[table]?.map((row) => `<Table id="x">${row}</Table>`).join("");
      return {
        elements: `<Success>true</Success><ResultValue><SearchResult><Table><diffgram><NewDataSet>${rows}
</NewDataSet></diffgram></Table></SearchResult></ResultValue>`,
      };
    },
    "membersuite",
  );
  // Changes the shared settings in place, so that the adapters find both addresses there.
  Object.assign(Object(deployment.public["addresses"]), {
    membersuiteMessages: "http://outside.example/messages",
    membersuiteImages: "https://images.example",
  });
  return service;
}

test("registrants come in the order of their rows, with every column and their pictures", async () => {
  const { calls } = await startMembersuite();
  const { jsonArray } = await fetchFrom("MEMBERSUITE", "People", { settings, afterDate: new Date() });
  // What a row with nothing but an id must still give; the second registrant shows it in full.
  const empty = {
    cancellationDate: null,
    firstName: null,
    lastName: null,
    middleName: null,
    emailAddress: null,
    title: null,
    company: null,
    designation: null,
    notes: null,
    prefix: null,
    suffix: null,
    profilePhoto: null,
  };
  expect(jsonArray).toEqual([
    {
      ...empty,
      ID: "I1",
      firstName: "Ada",
      "Fee.name": "Member",
      profilePhoto: "https://images.example/as'1/7/a.png",
    },
    { ...empty, ID: "I2" },
  ]);
  // The association is asked for first, so the last call holds the registrant query.
  const query = calls.at(-1)?.parameters["msqlStatement"];
  expect(query).toContain("Event.ID like 'ev''1'");
  expect(query).toContain("LastModifiedDate > '1970-01-01T00:00:00.000Z'");
  // The association query is still answered as usual; only the registrant query, which contains
  // the event id, gets the empty answer.
  const closed = { settings: { ...settings, eventId: "closed" } };
  await expect(fetchFrom("MEMBERSUITE", "People", closed)).rejects.toThrow("Unreadable Answer");
});

test("open events are listed; what the service refuses fails, with all that it says", async () => {
  await startMembersuite();
  const log = vi.spyOn(Logger, "error").mockReturnValue(undefined);
  expect(await listEvents("MEMBERSUITE", settings)).toEqual([{ id: "E1", name: "Gala" }]);
  const message = "Error fetching Concierge API. Errors from Concierge: Wrong signature";
  // Another secret leads to another signature, and the service's two messages must come back
  // joined by a space.
  await expect(listEvents("MEMBERSUITE", { ...settings, secretAccessKey: "b2xk" })).rejects.toThrow(message);
  expect(log).toHaveBeenCalledWith(`[membersuite-datafeed] ${message}`, []);
});
