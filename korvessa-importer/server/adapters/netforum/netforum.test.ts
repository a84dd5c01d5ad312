import { listEvents } from "korvessa-importer/server/adapters/testing/list-events";
import { startSoapService } from "korvessa-importer/server/adapters/testing/soap-service";
import moment from "korvessa-utilities/common/dates";
import { expect, test } from "vitest";

const OPERATIONS = {
  Authenticate: ["userName", "password"],
  GetActiveEventListByDate: ["EventStartDate", "EventEndDate", "bActiveOnly", "szRecordDate"],
  GetQuery: ["szObjectName", "szColumnList", "szWhereClause", "szOrderBy"],
};
const settings = { username: "me", password: "p&" };
const monthAgo = moment().subtract(1, "month");

/** Each sign-in gives a new token, and only the last one counts. */
async function startService(elements: string) {
  let signIns = 0;
  const service = await startSoapService(OPERATIONS, ({ operation, parameters, header }) => {
    if (operation === "Authenticate")
      return parameters["password"] === "p&"
        ? {
            elements: "",
            header: `<AuthorizationToken><Token>t&amp;${++signIns}</Token></AuthorizationToken>`,
          }
        : "";
    return { elements: header["AuthorizationToken"]?.["Token"] === `t&${signIns}` ? elements : "" };
  });
  return { ...service, settings: { ...settings, baseURL: `${service.root}?WSDL` } };
}

test.each([
  {
    source: "NETFORUM_PRO",
    one: "<Result><evt_key>1</evt_key><prd_name>Gala</prd_name></Result>",
    list: "Results",
    asks: { EventStartDate: monthAgo.format("MM/DD/YYYY"), bActiveOnly: "false" },
    writes: "<ns:AuthorizationToken",
  },
  {
    source: "NETFORUM",
    one: "<EventObject><evt_key>1</evt_key><evt_title>Gala</evt_title></EventObject>",
    list: "EventObjects",
    asks: {
      szObjectName: "Event @TOP 100",
      szWhereClause: `evt_start_date > '${monthAgo.format("YYYY-MM-DD")}'`,
    },
    writes: "<AuthorizationToken",
  },
] as const)(
  "$source lists its events, however many there are",
  async ({ source, one, list, asks, writes }) => {
    const gala = { eventKey: "1", eventTitle: "Gala" };
    for (const count of [0, 1, 2]) {
      const {
        settings: access,
        calls,
        requests,
      } = await startService(`<${list}>${one.repeat(count)}</${list}>`);
      expect(await listEvents(source, access)).toEqual(Array.from({ length: count }, () => gala));
      expect(calls.at(-1)?.parameters).toMatchObject(asks);
      expect(requests.at(-1)?.body).toContain(writes);
      await expect(listEvents(source, { ...access, password: "old" })).rejects.toThrow(
        "Authentication token failed",
      );
    }
  },
);
