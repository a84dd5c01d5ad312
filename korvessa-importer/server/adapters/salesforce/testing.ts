/*
 * Simulates the Salesforce service for tests and connects a community to it. `startSalesforce`
 * hands out tokens, answers queries from the given records in pages and keeps any other authorised
 * request in `written`. `connect` puts the app's key and secret into the settings and goes through
 * the sign-in, so `startSalesforce` has to be called first.
 */
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { beginConnection, finishConnection } from "korvessa-importer/server/connect/connect";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { settings } from "korvessa-platform/settings";
import { get } from "korvessa-vendor/lodash";

/** The records of a customer, by their object. */
type Organisation = Readonly<Record<string, readonly Fields[]>>;

const APP = { client_id: "key", client_secret: "app's secret" };
/**
 * Small enough that three records already need a second page.
 */
const PAGE = 2;
/** Stands for the records of a relation among the selected fields. */
const NESTED = "Nested";

/** Answers a query by its object and its condition on the event; refuses fields that its records do not have. */
function select(query: string, organisation: Organisation): readonly Fields[] {
  // Nested selections are replaced first, or their own FROM would be taken for the query's: `Id,
  // (SELECT Name FROM X) FROM Y` is read as the fields `Id, Nested` of Y. A query that does not
  // fit the pattern leaves the object empty and ends in the refusal below.
  const [, fields = "", object = "", condition = ""] =
    /^SELECT (.+?) FROM (\w+)(?: WHERE (.*))?$/.exec(query.replace(/\((?:[^()]*)\)/g, NESTED)) ?? [];
  const records = organisation[object];
  if (!records) throw new Refusal(400, JSON.stringify([{ errorCode: "INVALID_TYPE", message: object }]));
  // A field is known if at least one record has it, even as null. For a path such as
  // `Contact__r.Email` only the first part is checked, and an object without records refuses every
  // plain field.
  const known = new Set(records.flatMap((record) => Object.keys(record)));
  for (const field of fields.split(", "))
    if (field !== NESTED && !known.has(field.split(".")[0] ?? ""))
      throw new Refusal(400, JSON.stringify([{ errorCode: "INVALID_FIELD", message: field }]));
  // Only comparisons with a quoted text count. In `IsDeleted = false AND CampaignId = 'E'` the
  // second alone filters, and conditions on dates have no effect.
  const wanted = [...condition.matchAll(/([\w.]+) = '([^']*)'/g)];
  return records.filter((record) => wanted.every(([, field = "", value]) => get(record, field) === value));
}

/** What is usually said to a change: nothing. A new record gets an id. */
const take = (method: string, count: number): unknown =>
  method === "POST" ? { success: true, id: `new ${count}` } : "";

/** A stand-in that asks for the app, the code and the token, and answers in pages. */
export async function startSalesforce(organisation: Organisation, answerWrite = take) {
  // Counts the tokens given out. Only the latest is accepted, so each new one ends those before
  // it.
  let token = 0;
  const pages = new Map<string, readonly Fields[]>();
  const written: Fields[] = [];
  // Keeps what is left under a new address and names it in the answer. Five records come as 2, 2
  // and 1, under the query itself, `/query/0` and `/query/1`. Pages are not removed, so the size
  // of the map gives a fresh number each time.
  const answerPage = (records: readonly Fields[]) => {
    const rest = records.slice(PAGE);
    const next = `/services/data/v26.0/query/${pages.size}`;
    if (rest.length > 0) pages.set(next, rest);
    const end = rest.length > 0 ? { done: false, nextRecordsUrl: next } : { done: true };
    return { records: records.slice(0, PAGE), ...end };
  };
  const { root, requests } = await startOutsideSystem(({ method, path, query, headers, body }) => {
    if (path === "/services/oauth2/token") {
      const form = Object.fromEntries(new URLSearchParams(body));
      if (form["client_id"] !== APP.client_id || form["client_secret"] !== APP.client_secret)
        return { error: "invalid_client", error_description: "who?" };
      // The code and the refresh token lead to the same answer; anything else is treated as
      // expired.
      const isKnown = form["code"] === "the code" || form["refresh_token"] === "refresh";
      if (!isKnown) return { error: "invalid_grant", error_description: "expired access/refresh token" };
      return { access_token: `token ${++token}`, refresh_token: "refresh", instance_url: root };
    }
    // Whatever is not a request for a token must carry the latest one.
    if (headers["authorization"] !== `Bearer token ${token}`)
      throw new Refusal(401, JSON.stringify([{ errorCode: "INVALID_SESSION_ID", message: "no" }]));
    if (path === "/services/data/v26.0/query") return answerPage(select(query["q"] ?? "", organisation));
    const page = pages.get(path);
    if (page) return answerPage(page);
    // What is neither a query nor a further page counts as a change. It is recorded before it is
    // answered, so the first one has the number 1.
    written.push({ method, path, ...JSON.parse(body || "{}") });
    return answerWrite(method, written.length);
  }, "salesforceLogin");
  return { requests, written };
}

/** Goes the way of an administrator who signs in there. */
export async function connect(communityId: string, connector: string) {
  // Must precede the sign-in, because the token is refused unless both values match `APP`.
  // `Object.assign` replaces `apiKeys` as a whole, so other keys set before are gone.
  Object.assign(settings, { apiKeys: { salesforce: { consumerSecret: APP.client_secret } } });
  Object.assign(settings.public, { apiKeys: { salesforce: { consumerKey: APP.client_id } } });
  const community = getCollection("communities").findOne(communityId);
  if (!community) throw new Error("There is no community");
  const address = new URL(beginConnection("salesforce", community, { connector }));
  // The state is taken from the address and handed back as the service would do. The answer is
  // returned too, so that a test can send it again.
  const answer = new URLSearchParams({ code: "the code", state: address.searchParams.get("state") ?? "" });
  return { address, answer, finished: await finishConnection("salesforce", answer) };
}
