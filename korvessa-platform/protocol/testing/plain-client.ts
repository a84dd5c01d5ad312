import type { AddressInfo } from "node:net";
import type { Server } from "node:http";
import { isFields, parse, stringify } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { WebSocket } from "korvessa-vendor/ws";

/** How long a test waits for an answer: what does not come at all is to be told, however busy the machine is. */
const PATIENCE = 30_000;

function addressOf(server: Server): string {
  const address: AddressInfo | string | null = server.address();
  if (typeof address !== "object" || !address) throw new Error("The server does not listen");
  return `http://127.0.0.1:${address.port}`;
}

type Waiting = { readonly wants: (message: Fields) => boolean; readonly resolve: (message: Fields) => void };

/**
 * A client as anybody could write one after reading the protocol. Tests and benchmarks talk to the server
 * through it, so that nothing of this system's own client covers a fault.
 */
export class PlainClient {
  /** Everything that came, oldest first. */
  readonly messages: Fields[] = [];
  readonly collections = new Map<string, Map<string, Fields>>();
  readonly closed: Promise<number>;
  readonly #waiting = new Set<Waiting>();
  #count = 0;

  private constructor(readonly socket: WebSocket) {
    this.closed = new Promise((resolve) => socket.on("close", resolve));
    socket.on("message", (data) => {
      if (Buffer.isBuffer(data)) this.#receive(data.toString());
    });
  }

  /** How many texts have come. With `lists` one may hold several messages. */
  texts = 0;

  /** Opens a connection to a server of this process, or at an address, and says "connect" unless told otherwise. */
  static async open(server: Server | string, { connect = true, lists = false } = {}): Promise<PlainClient> {
    const address = typeof server === "string" ? server : addressOf(server);
    const socket = new WebSocket(`${address.replace(/^http/, "ws")}/websocket`);
    const client = new PlainClient(socket);
    await new Promise((resolve, reject) => socket.on("open", resolve).on("error", reject));
    if (connect) {
      client.send({ msg: "connect", version: "1", support: ["1"], ...(lists && { lists }) });
      await client.next((message) => message["msg"] === "connected");
    }
    return client;
  }

  send(message: Fields | string): void {
    this.socket.send(typeof message === "string" ? message : stringify(message));
  }

  /** The next message that is wanted, of those that come from now on. */
  next(wants: (message: Fields) => boolean): Promise<Fields> {
    return new Promise((resolve, reject) => {
      const late = setTimeout(
        () =>
          reject(
            new Error(
              `The awaited message has not come: ${String(wants)}; last ${stringify(this.messages.at(-1))}`,
            ),
          ),
        PATIENCE,
      );
      const waiting: Waiting = {
        wants,
        resolve: (message) => {
          clearTimeout(late);
          this.#waiting.delete(waiting);
          resolve(message);
        },
      };
      this.#waiting.add(waiting);
    });
  }

  /** Subscribes and answers the id once the server says "ready" or "nosub". */
  async subscribe(name: string, ...params: unknown[]): Promise<{ id: string; error: unknown }> {
    const id = `s${++this.#count}`;
    this.send({ msg: "sub", id, name, params });
    const answer = await this.next(
      ({ msg, subs, id: stopped }) =>
        (msg === "ready" && Array.isArray(subs) && subs.includes(id)) || (msg === "nosub" && stopped === id),
    );
    return { id, error: answer["error"] };
  }

  async unsubscribe(id: string): Promise<void> {
    this.send({ msg: "unsub", id });
    await this.next((message) => message["msg"] === "nosub" && message["id"] === id);
  }

  /** Calls a method and answers its "result" message. */
  async call(method: string, ...params: unknown[]): Promise<Fields> {
    const id = `m${++this.#count}`;
    this.send({ msg: "method", id, method, params });
    return this.next((message) => message["msg"] === "result" && message["id"] === id);
  }

  /** Waits until all that the server has sent so far is here. */
  async settle(): Promise<void> {
    const id = `p${++this.#count}`;
    this.send({ msg: "ping", id });
    await this.next((message) => message["msg"] === "pong" && message["id"] === id);
  }

  /** The documents of a collection as this client knows them, by id. */
  documents(collection: string): Fields {
    return Object.fromEntries(this.collections.get(collection) ?? []);
  }

  close(): void {
    this.socket.terminate();
  }

  #receive(text: string): void {
    this.texts++;
    const content = parse(text);
    for (const message of Array.isArray(content) ? content : [content]) this.#take(message);
  }

  #take(message: unknown): void {
    if (!isFields(message)) throw new Error(`Not a message: ${stringify(message)}`);
    this.messages.push(message);
    this.#store(message);
    // Else the server takes whoever is quiet for long to be gone.
    if (message["msg"] === "ping") this.send({ ...message, msg: "pong" });
    for (const waiting of this.#waiting) if (waiting.wants(message)) waiting.resolve(message);
  }

  #store({ msg, collection, id, fields, cleared }: Fields): void {
    if (typeof collection !== "string" || typeof id !== "string") return;
    let documents = this.collections.get(collection);
    if (!documents) this.collections.set(collection, (documents = new Map()));
    const present = documents.get(id);
    if ((msg === "added") === (present !== undefined))
      throw new Error(`"${String(msg)}" does not fit: ${collection} ${id}`);
    if (msg === "removed") documents.delete(id);
    else {
      const document = { ...present, ...(isFields(fields) ? fields : {}) };
      for (const name of Array.isArray(cleared) ? cleared : []) delete document[String(name)];
      documents.set(id, document);
    }
  }
}
