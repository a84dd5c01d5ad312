/*
 * Measures how many method calls that each write one document our server answers, as a share of
 * what a bare websocket handler on SQLite answers in the same time. The module has two roles:
 * imported, it offers the benchmark; forked with "callers" as its first argument, it plays the
 * clients. Parent and child talk over the process channel: the child reports once that its sockets
 * are open, then answers each message with a count. Both servers live in the measuring process and
 * are loaded in turn.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { createServer } from "node:http";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { parse, stringify } from "korvessa-platform/ejson";
import { registerMethod } from "korvessa-platform/methods/registry";
import { startTestServer } from "korvessa-platform/protocol/testing/test-server";
import { randomId } from "korvessa-platform/random";
import { Database } from "korvessa-vendor/libsql";
import { WebSocket, WebSocketServer } from "korvessa-vendor/ws";

const CLIENTS = 100;
const ROUNDS = 5;
const DURATION = 1000;

const noteOf = (number: number) => ({
  personId: "qwertyuiopasdfghj",
  title: `Note ${number}`,
  text: "What this person wants to remember. ".repeat(5),
  at: new Date(number),
});

/** The callers live in a process of their own. Each calls again as soon as it has its answer. */
async function playCallers(port: number): Promise<void> {
  let isCalling = false;
  let answered = 0;
  const callers = Array.from({ length: CLIENTS }, () => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/websocket`);
    // The id can be the same for every call, since a socket never has more than one call open.
    const call = () =>
      socket.send(stringify({ msg: "method", id: "1", method: "note", params: [noteOf(answered)] }));
    socket.on("open", () => socket.send(stringify({ msg: "connect", version: "1", support: ["1"] })));
    socket.on("message", (data) => {
      // Looking at the start of the text spares the callers the parsing. It relies on "msg" being
      // written first, and it passes over "connected" and "updated".
      if (!Buffer.isBuffer(data) || !data.toString().startsWith('{"msg":"result"')) return;
      answered++;
      if (isCalling) call();
    });
    return { socket, call };
  });
  await Promise.all(callers.map(({ socket }) => once(socket, "open")));
  // Has to listen before "open" is reported below, because the parent may ask for a round as soon
  // as it hears that.
  process.on("message", () => {
    isCalling = true;
    answered = 0;
    for (const { call } of callers) call();
    // Calls still open at this moment are answered later without being repeated; the reset at the
    // start of the next round drops them from the count.
    setTimeout(() => {
      isCalling = false;
      process.send?.(answered);
    }, DURATION);
  });
  process.send?.("open");
}

async function startCallers(address: unknown): Promise<() => Promise<number>> {
  const port = typeof address === "object" && address && "port" in address ? String(address.port) : "";
  const callers = fork(fileURLToPath(import.meta.url), ["callers", port]);
  await once(callers, "message");
  return async () => {
    callers.send("call");
    const [answered] = await once(callers, "message");
    return Number(answered);
  };
}

/** What one would write without any layer. It answers before the disk has the document, which ours does not. */
async function startBareServer(folder: string): Promise<WebSocketServer> {
  const database = new Database(join(folder, "bare.db"));
  database.exec("PRAGMA journal_mode = WAL");
  database.exec("PRAGMA synchronous = NORMAL");
  database.exec("CREATE TABLE notes (number INTEGER PRIMARY KEY, id TEXT UNIQUE, document TEXT)");
  const insert = database.prepare("INSERT INTO notes (id, document) VALUES (?, ?)");
  const server = new WebSocketServer({ server: createServer().listen(0, "127.0.0.1") });
  server.on("connection", (socket) => {
    socket.on("message", (data) => {
      const message = parse(Buffer.isBuffer(data) ? data.toString() : "");
      // The "connect" message has no params, so it ends here without an answer; the callers do not
      // wait for one.
      if (typeof message !== "object" || !message || !("params" in message) || !Array.isArray(message.params))
        return;
      const id = randomId();
      insert.run([id, stringify({ ...message.params[0], _id: id })]);
      socket.send(stringify({ msg: "result", id: "1", result: id }));
    });
  });
  await once(server, "listening");
  return server;
}

async function measure(): Promise<number> {
  const server = await startTestServer();
  registerMethod("note", (note) => {
    const _id = randomId();
    server.store.open("notes").insert({ ...(typeof note === "object" ? note : {}), _id });
    return _id;
  });
  const ours = await startCallers(server.http.address());
  const bare = await startCallers((await startBareServer(server.store.options.folder)).address());
  let [answered, answeredBare] = [0, 0];
  // Taking turns spreads a slow spell of the machine over both sides. With 10,000 bare and 6,000
  // own answers in each of the 5 rounds, the result is 30,000 / 50,000 = 0.6.
  for (let round = 0; round < ROUNDS; round++) {
    answeredBare += await bare();
    answered += await ours();
  }
  return answered / answeredBare;
}

export const benches = [
  {
    name: "calls per second that write one document, 100 connections ÷ a bare handler that inserts and answers",
    goal: 0.5,
    atMost: false,
    measure,
  },
];

if (process.argv[2] === "callers") void playCallers(Number(process.argv[3]));
