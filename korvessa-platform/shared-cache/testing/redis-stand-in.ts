/*
 * Keeps strings in memory behind a local port and answers in Redis's wire format, so that tests
 * need no real server. Each socket gathers text until `readCommands` finds whole commands; these
 * run in the order received, and `toText` writes their replies. `drop` cuts the connections but
 * keeps the values, so a client that comes back finds them.
 */
import { once } from "node:events";
import { createServer } from "node:net";
import type { AddressInfo, Socket } from "node:net";

type Reply = string | number | null | readonly Reply[];

/** The whole commands at the start of the text, and how much of it they take. Lengths count characters here. */
function readCommands(text: string): Readonly<{ commands: string[][]; length: number }> {
  const commands: string[][] = [];
  let length = 0;
  for (;;) {
    // Reading goes ahead with `place`, while `length` moves only past a whole command. One that is
    // cut off is read again from its start when more text has come.
    let place = length;
    const line = (): string | undefined => {
      const end = text.indexOf("\r\n", place);
      if (end === -1) return undefined;
      const found = text.slice(place + 1, end);
      place = end + 2;
      return found;
    };
    const count = line();
    if (count === undefined) return { commands, length };
    const words: string[] = [];
    for (let index = 0; index < Number(count); index++) {
      const size = Number(line());
      // Put as a negation because a missing length line gives NaN, with which every comparison is
      // false: that counts as unfinished too.
      if (!(place + size + 2 <= text.length)) return { commands, length };
      words.push(text.slice(place, place + size));
      place += size + 2;
    }
    commands.push(words);
    length = place;
  }
}

function toText(reply: Reply): string {
  if (reply === null) return "$-1\r\n";
  if (typeof reply === "number") return `:${reply}\r\n`;
  if (typeof reply === "string") return `$${reply.length}\r\n${reply}\r\n`;
  return `*${reply.length}\r\n${reply.map(toText).join("")}`;
}

/** What the server says unasked begins with another sign than an answer. */
const say = (socket: Socket, ...news: readonly Reply[]): void => {
  // Only the first star, the sign of the outer array, is replaced; one within the news stays.
  socket.write(toText(news).replace("*", ">"), "latin1");
};

/** A small server that speaks the part of Redis's protocol on which the shared cache relies. For tests. */
export async function startRedisStandIn(): Promise<Readonly<{ url: string; drop(): void; stop(): void }>> {
  const values = new Map<string, Readonly<{ text: string; until: number }>>();
  const listeners = new Set<Socket>();
  const sockets = new Set<Socket>();
  const find = (key: string) => {
    const value = values.get(key);
    return value && value.until > Date.now() ? value : undefined;
  };
  const commands: Readonly<Record<string, (socket: Socket, ...words: string[]) => Reply | undefined>> = {
    // A `set` without PX leaves `ttl` at its default, which makes the entry endless.
    set: (_socket, key = "", text = "", _unit, ttl = "Infinity") => {
      values.set(key, { text, until: Date.now() + Number(ttl) });
      return "OK";
    },
    get: (_socket, key = "") => find(key)?.text ?? null,
    pttl: (_socket, key = "") => {
      const until = find(key)?.until;
      return until === undefined ? -2 : until === Infinity ? -1 : until - Date.now();
    },
    del: (_socket, ...keys) => keys.filter((key) => values.delete(key)).length,
    scan: (_socket, _cursor, _match, pattern = "") => {
      // Takes the star off the end and the escaping backslashes out: "b\*:*" becomes "b*:". Only
      // patterns of this form work, and all names come in one page, hence the cursor "0".
      const beginning = pattern.slice(0, -1).replace(/\\(.)/g, "$1");
      return ["0", [...values.keys()].filter((key) => key.startsWith(beginning))];
    },
    subscribe: (socket, channel = "") => {
      listeners.add(socket);
      say(socket, "subscribe", channel, 1);
      // The confirmation has already gone out through `say`, so no ordinary answer may follow.
      return undefined;
    },
    publish: (_socket, channel = "", text = "") => {
      for (const listener of listeners) say(listener, "message", channel, text);
      return listeners.size;
    },
  };
  const server = createServer((socket) => {
    let received = "";
    sockets.add(socket);
    socket.on("error", () => {});
    socket.on("close", () => {
      sockets.delete(socket);
      listeners.delete(socket);
    });
    // Latin1 makes each byte one character, so the protocol's lengths, which count bytes, fit the
    // text: a "ü" sent as two bytes is two characters here.
    socket.setEncoding("latin1").on("data", (text) => {
      received += String(text);
      const read = readCommands(received);
      received = received.slice(read.length);
      for (const [name = "", ...words] of read.commands) {
        // A command not listed above, such as one a client sends while connecting, gets a plain
        // OK.
        const command = commands[name.toLowerCase()] ?? (() => "OK");
        const reply = command(socket, ...words);
        if (reply !== undefined) socket.write(toText(reply), "latin1");
      }
    });
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  const drop = () => sockets.forEach((socket) => socket.destroy());
  return {
    url: `redis://127.0.0.1:${port}`,
    drop,
    stop() {
      // Closing only refuses new connections. Open ones would keep the server from ending, so they
      // are cut as well.
      server.close();
      drop();
    },
  };
}
