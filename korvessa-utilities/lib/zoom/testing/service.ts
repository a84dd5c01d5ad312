/*
 * Runs an in-memory imitation of the video service on a local port, so that real request code can
 * be tried against it. An API call passes the token check, then any failure or false answer that a
 * test has planned, and last the `answer` function, which reads and changes a map of meetings.
 * That map and the log of calls are handed out live, so a test can look into them or prepare them.
 * Each start has its own state.
 */
import { createServer } from "node:http";
import { once } from "node:events";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";

export const KEYS = {
  apiKey: "key",
  apiSecret: "secret",
  apiKeySubAccount: "sub key",
  apiSecretSubAccount: "sub secret",
} as const;

/**
 * The token that the sign-in address hands out; it is accepted by plain comparison, while other
 * tokens must be signed.
 */
const FETCHED = "fetched";

type Meeting = Record<string, unknown> & { id: number; people: Record<string, string>[] };

/**
 * The service's meetings, and its answer to each call: a status, and what the body holds. It has a basic account, and
 * licensed ones for 300 and 500 people, of which the larger one can hold webinars.
 */
function openAccounts() {
  const accounts = [
    { id: "basic", type: 1, feature: { meeting_capacity: 100 } },
    { id: "hall", type: 2, feature: { meeting_capacity: 300 } },
    { id: "arena", type: 2, feature: { meeting_capacity: 500, webinar: true, webinar_capacity: 1000 } },
  ];
  /** By their path, as in "meetings/7". */
  const meetings = new Map<string, Meeting>();
  // Shared by meetings and people, so no number is used twice: the first meeting is 80000000001,
  // and somebody added next is p2.
  let made = 0;

  function meet(kind: string, host: string, plan: object) {
    const id = 80_000_000_000 + ++made;
    // The kind is part of the key, so a webinar is not found under meetings/. The plan is spread
    // first, so that it cannot overwrite id, host or people.
    meetings.set(`${kind}/${id}`, { ...plan, id, host, people: [] });
    return {
      id,
      host_id: host,
      start_url: `https://zoom.example/s/${id}`,
      join_url: `https://zoom.example/j/${id}`,
    };
  }

  function addTo(meeting: Meeting, people: readonly Record<string, string>[]) {
    for (const { email = "", name = "" } of people)
      meeting.people.push({
        id: `p${++made}`,
        email,
        name,
        join_url: `https://zoom.example/w/${meeting.id}?tk=${made}`,
      });
  }

  function answer(method: string, path: string, body: Record<string, unknown>): [number, unknown?] {
    if (path.startsWith("report/meetings/1/")) return [200, { participants: [{ name: "Ann" }] }];
    // For example, webinars/80000000001/panelists/p2 gives the kind, the id, the part and the
    // person to remove.
    const [first = "", id = "", part = "", person] = path.split("/");
    if (path === "users") return [200, { users: accounts.map(({ id: _id, type }) => ({ id: _id, type })) }];
    if (first === "users") {
      const account = accounts.find((each) => each.id === id);
      if (part === "settings") return [200, { feature: account?.feature }];
      return [201, meet(part, id, body)];
    }
    const meeting = meetings.get(`${first}/${id}`);
    if (!meeting) return [404, { code: 3001, message: `Meeting does not exist: ${id}.` }];
    if (part === "registrants") {
      addTo(meeting, [{ email: String(body["email"]) }]);
      const { id: registrant_id, join_url } = meeting.people.at(-1) ?? {};
      return [201, { registrant_id, join_url }];
    }
    if (part === "panelists") {
      if (method === "POST") addTo(meeting, Array.isArray(body["panelists"]) ? body["panelists"] : []);
      if (method === "DELETE") meeting.people = meeting.people.filter((each) => each["id"] !== person);
      return method === "GET" ? [200, { panelists: meeting.people }] : [method === "POST" ? 201 : 204];
    }
    // With `isEmpty` set on a meeting, DELETE answers 200, which `removeMeetingRecordings` reports
    // as nothing removed.
    if (part === "recordings")
      return method === "GET"
        ? [200, { recording_files: meeting["recordings"] ?? [{ id: "r" }] }]
        : [meeting["isEmpty"] ? 200 : 204];
    if (method === "GET")
      return [200, { id: meeting.id, start_url: `https://zoom.example/s/${meeting.id}?fresh` }];
    // A PUT to a meeting's status path gets here too, so ending a meeting leaves the action "end"
    // on its record, where a test can see it.
    if (method === "DELETE") meetings.delete(`${first}/${id}`);
    else Object.assign(meeting, body);
    return [204];
  }

  return { meetings, answer };
}

/** Stands for the video service, as a small server that speaks its protocol. */
export async function startVideoService() {
  const { meetings, answer } = openAccounts();
  const requests: string[] = [];
  const failing = new Map<string, number>();
  const mistaken = new Map<string, string>();

  const server = createServer((request, response) => {
    const chunks: Buffer[] = [];
    request.on("data", (chunk: Buffer) => chunks.push(chunk));
    request.on("end", () => {
      const { method = "", url = "", headers } = request;
      const [path = ""] = url.slice("/v2/".length).split("?");
      const send = (status: number, content?: unknown) =>
        response.writeHead(status).end(content === undefined ? "" : JSON.stringify(content));
      const text = Buffer.concat(chunks).toString();
      if (url === "/token") {
        const isKnown = headers.authorization === `Basic ${btoa(`${KEYS.apiKey}:${KEYS.apiSecret}`)}`;
        const isAccount = new URLSearchParams(text).get("account_id") === "account";
        requests.push(`${method} ${url}`);
        return isKnown && isAccount ? send(200, { access_token: FETCHED, expires_in: 3600 }) : send(400);
      }
      const token = String(headers.authorization).replace("Bearer ", "");
      if (url.startsWith("/recorded/")) {
        jwt.verify(token, KEYS.apiSecretSubAccount);
        // The key here is the whole URL without a method; `delete` tests for it and uses it up in
        // one step.
        if (failing.delete(url)) return send(500);
        return response.writeHead(200).end(`what ${url} holds`);
      }
      try {
        if (token !== FETCHED) jwt.verify(token, KEYS.apiSecret, { maxAge: "1m" });
      } catch {
        return send(401, { code: 124, message: "Invalid access token." });
      }
      const call = `${method} ${url.slice("/v2/".length)}`;
      // Logged after the token check, so a call refused with 401 does not appear.
      requests.push(call);
      // Prefixes are matched against method and path, such as "POST users/hall"; the first match
      // in the map wins, and a planned failure goes before a planned false answer.
      const status = [...failing].find(([start]) => call.startsWith(start));
      if (status) {
        failing.delete(status[0]);
        return send(status[1], { message: "Not today" });
      }
      const mistake = [...mistaken].find(([start]) => call.startsWith(start));
      if (mistake) {
        mistaken.delete(mistake[0]);
        // Sent as it stands, not turned into JSON, and `answer` is not called, so the meetings
        // stay unchanged.
        return response.writeHead(200).end(mistake[1]);
      }
      return send(...answer(method, path, text ? JSON.parse(text) : {}));
    });
  });
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = Object(server.address());
  return {
    root: `http://127.0.0.1:${port}/v2/`,
    signIn: `http://127.0.0.1:${port}/token`,
    /** Below it lie recorded files, for who has a token of the account that keeps them. */
    recorded: `http://127.0.0.1:${port}/recorded/`,
    meetings,
    requests,
    /** The next request that begins like this gets the status. */
    failOnce: (start: string, status = 500) => void failing.set(start, status),
    /** The next request that begins like this gets this text, as if all were well. */
    mistakeOnce: (start: string, text: string) => void mistaken.set(start, text),
    stop: () => void server.close(),
  };
}
