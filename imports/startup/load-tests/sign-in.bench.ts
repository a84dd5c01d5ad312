import { once } from "node:events";
import { fileURLToPath } from "node:url";
import { playParts, Stage } from "imports/startup/load-tests/testing/stage";
import { isFields, parse, stringify } from "korvessa-platform/ejson";
import { WebSocket } from "korvessa-vendor/ws";

const PEOPLE = 1000;
const PASSWORD = "open, sesame";

type Hall = Readonly<{ usernames: readonly string[] }>;

/** Somebody opens the app and signs in with their password. */
async function signIn(port: number, user: string): Promise<void> {
  const socket = new WebSocket(`ws://127.0.0.1:${port}/websocket`);
  await once(socket, "open");
  const answer = new Promise<unknown>((resolve, reject) => {
    socket.on("close", () => reject(new Error("The server has ended a connection")));
    socket.on("message", (data) => {
      const message = Buffer.isBuffer(data) ? parse(data.toString()) : undefined;
      if (isFields(message) && message["msg"] === "ping") socket.send(stringify({ msg: "pong" }));
      if (isFields(message) && message["msg"] === "result") resolve(message["error"]);
    });
  });
  socket.send(stringify({ msg: "connect", version: "1", support: ["1"] }));
  socket.send(stringify({ msg: "method", id: "1", method: "login", params: [{ user, password: PASSWORD }] }));
  const error = await answer;
  if (error) throw new Error(`${user} cannot sign in: ${stringify(error)}`);
}

async function measure(): Promise<Readonly<{ duration: number; pause: number }>> {
  const stage = await Stage.open<Hall>(fileURLToPath(import.meta.url));
  await stage.look();
  const start = performance.now();
  await Promise.all(stage.filled.usernames.map((name) => signIn(stage.port, name)));
  const duration = (performance.now() - start) / 1000;
  const { pause } = await stage.look();
  await stage.close();
  return { duration, pause };
}

let result: ReturnType<typeof measure> | undefined;

const figure = (name: string, key: "duration" | "pause", goal: number) => ({
  name: `1,000 people behind one network address sign in with their passwords: ${name}`,
  goal,
  atMost: true,
  measure: async () => (await (result ??= measure()))[key],
});

export const benches = [
  figure("until the last one is in, in seconds", "duration", 60),
  figure("longest pause of the server, in ms", "pause", 250),
];

await playParts(async (folder): Promise<Hall> => {
  const { writeEvent } = await import("imports/startup/load-tests/testing/event");
  const { hashPassword } = await import("korvessa-platform/accounts/passwords");
  const { getCollection } = await import("korvessa-platform/collection/registry");
  const password = await hashPassword(PASSWORD);
  return writeEvent(folder, PEOPLE, (members) => {
    const people = getCollection("people").find({ _id: { $in: members.map(({ personId }) => personId) } });
    const selector = { _id: { $in: people.map(({ userId }) => userId) } };
    const users = getCollection("users");
    users.table.update(selector, { $set: { "services.password": password } }, { multi: true });
    return { usernames: users.find(selector).map(({ username }) => username ?? "") };
  });
});
