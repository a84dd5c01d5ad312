/*
 * Tests the site from outside, through a bare WebSocket and plain JSON messages, without the
 * system's own client. Each connection collects what it receives in one list, and the tests wait
 * for messages by searching that list. The first test follows two connections through signing in,
 * subscribing, joining a session and coming back after a cut; the second asks for the offline
 * files and fetches them. Each test gets a fresh site.
 */
import { createHash } from "node:crypto";
import { once } from "node:events";
import { beforeEach, expect, test, vi } from "vitest";
import { testFolder } from "korvessa-platform/store/testing";
import { freePort, type Site } from "korvessa-platform/web/testing";
import { startTestSite } from "korvessa-platform/web/testing-site";
import { textOf } from "korvessa-utilities/common/operation";
import { WebSocket } from "korvessa-vendor/ws";

type Message = Readonly<{
  msg?: string;
  id?: string;
  collection?: string;
  fields?: Readonly<Record<string, unknown>>;
  result?: Readonly<Record<string, unknown>>;
  error?: unknown;
  subs?: readonly string[];
  methods?: readonly string[];
}>;

let site: Site;
beforeEach(async () => {
  site = await startTestSite({ port: await freePort(), dataFolder: testFolder() });
});

/** Knows the protocol's messages, and nothing else of this system. */
async function connect() {
  // Only the first "http" is replaced, so "https" becomes "wss" as well.
  const socket = new WebSocket(`${site.address.replace("http", "ws")}/websocket`);
  const messages: Message[] = [];
  // Listens before the socket is open, so that no early message is missed.
  socket.on("message", (data) => {
    if (!Buffer.isBuffer(data)) throw new Error("Each message is one text");
    const message: Message = JSON.parse(data.toString());
    messages.push(message);
    if (message.msg === "ping") socket.send('{"msg":"pong"}');
  });
  await once(socket, "open");
  const send = (message: object): void => socket.send(JSON.stringify(message));
  // Looks through everything since the connection began, so a message that came before the call
  // counts too. For the same reason a condition must be narrow enough not to match an older
  // message. The error is thrown anew at each try and shows only when the waiting runs out.
  const hear = (isMeant: (message: Message) => boolean): Promise<Message> =>
    vi.waitFor(() => {
      const found = messages.find(isMeant);
      if (!found) throw new Error(`Not heard; last came ${JSON.stringify(messages.at(-1))}`);
      return found;
    });
  // The handshake has to be answered before anything else is sent.
  send({ msg: "connect", version: "1", support: ["1"] });
  await hear(({ msg }) => msg === "connected");
  return { socket, messages, send, hear };
}

test("somebody who has only read the protocol signs in, joins a session, and another one sees it", async () => {
  const [member, visitor] = [await connect(), await connect()];
  const digest = createHash("sha256").update("harbour lights").digest("hex");
  const password = { digest, algorithm: "sha-256" };
  member.send({
    msg: "method",
    method: "login",
    params: [{ user: { email: "maya@example.com" }, password }],
    id: "1",
  });
  const { result: login } = await member.hear(({ msg, id }) => msg === "result" && id === "1");
  expect(login).toEqual({
    id: expect.any(String),
    token: expect.any(String),
    tokenExpires: { $date: expect.any(Number) },
  });

  member.send({ msg: "sub", id: "event", name: "extraInitialData", params: [{}] });
  // Both wait until their agenda is complete. The visitor must already hold the session when the
  // member joins, or there would be no "changed" message about it.
  for (const { send, hear } of [member, visitor]) {
    send({ msg: "sub", id: "agenda", name: "meetings/meetings#appBySearch", params: [{ isPrivate: false }] });
    await hear(({ msg, subs }) => msg === "ready" && subs?.includes("agenda") === true);
  }
  // The id of the message found is the id of the document, which the calls below use.
  const added = (collection: string, field: string, value: unknown) =>
    member.hear((message) => message.collection === collection && message.fields?.[field] === value);
  const { id: personId } = await added("people", "userId", login?.["id"]);
  const { id: meetingId, fields: session } = await added(
    "meetings",
    "name",
    "Workshop: map the shade of your street",
  );

  // Serves both to find the membership and as its content, so the upsert creates exactly this
  // pair.
  const selector = { personId, meetingId };
  member.send({
    msg: "method",
    method: "meetings/memberships#upsert",
    params: [{ selector, changes: selector }],
    id: "2",
  });
  expect(await member.hear(({ msg, id }) => msg === "result" && id === "2")).toMatchObject({
    result: { numberAffected: 1, isWaitListed: false },
  });
  // "result" brings the method's answer, "updated" says that its writes have reached the
  // subscriptions; they are separate messages and may come in either order.
  await member.hear(({ msg, methods }) => msg === "updated" && methods?.includes("2") === true);
  // Counts from what the member saw before joining: 4 becomes 5. Without the field this would be
  // NaN, which equals nothing, and the wait below would fail.
  const membershipsCount = Number(session?.["membershipsCount"]) + 1;
  await visitor.hear(
    ({ msg, id, fields }) =>
      msg === "changed" && id === meetingId && fields?.["membershipsCount"] === membershipsCount,
  );

  // After a lost connection they go on as who they were.
  member.socket.terminate();
  const again = await connect();
  // The token of the first login takes the place of the password, and the same user id must come
  // back.
  again.send({ msg: "method", method: "login", params: [{ resume: login?.["token"] }], id: "1" });
  expect(await again.hear(({ msg }) => msg === "result")).toMatchObject({ result: { id: login?.["id"] } });
  again.send({ msg: "unsub", id: "nothing" });
  // The server has to answer with an error rather than fall silent.
  again.send({ msg: "nonsense" });
  await again.hear(({ msg }) => msg === "error");
  for (const { socket } of [again, visitor]) socket.terminate();
});

test("the files that phones are to keep are there", async () => {
  const { socket, send, hear } = await connect();
  send({ msg: "method", method: "offline/resources", params: [{}], id: "1" });
  const { result } = await hear(({ msg }) => msg === "result");
  socket.terminate();
  // A resource without an address becomes an empty text, which the next filter drops.
  const urls = [result?.["resources"]].flat().map((resource) => textOf(resource, "url") ?? "");
  const own = urls.filter((url) => url.startsWith("/"));
  // Only addresses on this site are asked for, and HEAD spares loading their contents.
  const answers = await Promise.all(own.map((url) => fetch(site.address + url, { method: "HEAD" })));
  // Compares the addresses that failed, so a failing test names them.
  expect(answers.filter(({ ok }) => !ok).map(({ url }) => url)).toEqual([]);
  expect(own.filter((url) => url.endsWith(".woff2"))).toHaveLength(2);
});
