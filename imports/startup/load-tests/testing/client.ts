import { once } from "node:events";
import { isFields, parse, stringify } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { WebSocket } from "korvessa-vendor/ws";

/** So many texts are kept, since the other clients of this process get the same ones. */
const MOST_KNOWN = 500;

const known = new Map<string, readonly Fields[]>();

/** The messages in a text from the server. */
function read(text: string): readonly Fields[] {
  const present = known.get(text);
  if (present) return present;
  if (known.size > MOST_KNOWN) known.clear();
  const messages = [parse(text)].flat().filter(isFields);
  known.set(text, messages);
  return messages;
}

/** A client's end of the conversation with the server, as lean as it must be where thousands live in one process. */
export class Client {
  readonly #calls = new Map<string, (answer: Fields) => void>();
  readonly #ready = new Map<string, () => void>();
  #count = 0;

  private constructor(
    readonly socket: WebSocket,
    /** Takes the messages about documents. */
    readonly hear: (message: Fields) => void,
    readonly complain: (problem: string) => void,
  ) {
    socket.on("message", (data) => {
      if (Buffer.isBuffer(data)) for (const message of read(data.toString())) this.#take(message);
    });
    socket.on("close", () => complain("A connection has ended"));
  }

  static async open(
    port: number,
    token: string,
    hear: (message: Fields) => void,
    complain: (problem: string) => void,
    /** Unpacking takes three times as long as all the rest: thousands would keep the server's machine busy with it. */
    readsCompressed = true,
  ): Promise<Client> {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/websocket`, { perMessageDeflate: readsCompressed });
    const client = new Client(socket, hear, complain);
    await once(socket, "open");
    client.#send({ msg: "connect", version: "1", support: ["1"], lists: true });
    await client.call("login", { resume: token });
    return client;
  }

  /** Settles when the first documents have come. */
  async subscribe(name: string, params: readonly unknown[]): Promise<void> {
    const id = String(++this.#count);
    const ready = new Promise<void>((resolve) => this.#ready.set(id, resolve));
    this.#send({ msg: "sub", id, name, params });
    await ready;
  }

  async call(method: string, parameter: Fields, key?: string): Promise<void> {
    const id = String(++this.#count);
    const answer = new Promise<Fields>((resolve) => this.#calls.set(id, resolve));
    this.#send({ msg: "method", id, method, params: [parameter], ...(key && { key }) });
    const { error } = await answer;
    this.#calls.delete(id);
    if (error) this.complain(`${method}: ${stringify(error)}`);
  }

  #send(message: Fields): void {
    this.socket.send(stringify(message));
  }

  #take(message: Fields): void {
    const { msg, id, subs } = message;
    if (msg === "ping") this.#send({ msg: "pong" });
    else if (msg === "result") this.#calls.get(String(id))?.(message);
    else if (msg === "nosub") this.complain(`A subscription has ended: ${stringify(message)}`);
    else if (msg === "ready" && Array.isArray(subs)) {
      for (const ready of subs) {
        this.#ready.get(String(ready))?.();
        this.#ready.delete(String(ready));
      }
    } else if (message["collection"] !== undefined) this.hear(message);
  }
}
