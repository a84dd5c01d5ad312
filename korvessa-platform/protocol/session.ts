import type { IncomingHttpHeaders } from "node:http";
import { callMethod } from "korvessa-platform/methods/call-method";
import { toCallerError } from "korvessa-platform/methods/caller-error";
import type { Connection } from "korvessa-platform/methods/invocation";
import { MessageError, readClientMessage } from "korvessa-platform/protocol/client-messages";
import type { ClientMessage, ClientMessageOf } from "korvessa-platform/protocol/client-messages";
import { ClientSubscriptions } from "korvessa-platform/protocol/client-subscriptions";
import { MessageQueue } from "korvessa-platform/protocol/message-queue";
import type { QueuedMessage } from "korvessa-platform/protocol/message-queue";
import type { Outlet } from "korvessa-platform/protocol/outlet";
import { Packet } from "korvessa-platform/protocol/packet";
import { toSentError } from "korvessa-platform/protocol/server-messages";
import { runAll } from "korvessa-platform/run-all";
import { runInTurn } from "korvessa-platform/turns";
import { randomId } from "korvessa-platform/random";

const PROTOCOL_VERSION = "1";

/** After so many messages that cannot be read the client is disconnected. */
const MOST_ERRORS = 20;

/** In characters. A client that sends more than is carried out has to wait. */
const MOST_WAITING = 4_000_000;

/** What those who answer calls must know of the writes to the store. */
export type Writes = Readonly<{
  /** How many there have been. */
  count(): number;
  /** Settles when all of them would survive a power cut. */
  durable(): Promise<void>;
}>;

/** One client's conversation, from its "connect" until the connection is gone. */
export class Session implements Connection {
  readonly id = randomId();
  /** When the client was last heard, in milliseconds since the epoch. */
  heardAt = Date.now();
  runningCalls = 0;
  /** True while so much waits that nothing more is read from the client. */
  isPaused = false;
  readonly #caller: { userId: string | null; readonly connection: Connection } = {
    userId: null,
    connection: this,
  };
  readonly #subscriptions: ClientSubscriptions;
  readonly #queue = new MessageQueue((message, next) => this.#take(message, next));
  readonly #closings: (() => void)[] = [];
  #isConnected = false;
  #isFinishing = false;
  #isClosed = false;
  #errors = 0;

  constructor(
    readonly outlet: Outlet,
    readonly clientAddress: string,
    readonly httpHeaders: IncomingHttpHeaders,
    readonly writes: Writes,
  ) {
    this.#subscriptions = new ClientSubscriptions(outlet, this.#caller);
  }

  close(): void {
    this.outlet.socket.close();
  }

  onClose(callback: () => void): void {
    if (this.#isClosed) callback();
    else this.#closings.push(callback);
  }

  /** The connection is gone. */
  ended(): void {
    if (this.#isClosed) return;
    this.#isClosed = true;
    this.#queue.clear();
    this.#subscriptions.abandon();
    runAll(this.#closings, "What follows a connection's end");
  }

  /** Begins nothing new. Clients ask again, elsewhere or later, for what was not answered. */
  finish(): void {
    this.#isFinishing = true;
    this.#queue.clear();
  }

  receive(text: string): void {
    this.heardAt = Date.now();
    if (this.#isFinishing) return;
    let message: ClientMessage;
    try {
      message = readClientMessage(text);
    } catch (error) {
      if (!(error instanceof MessageError)) throw error;
      this.#refuse(error);
      return;
    }
    const { msg } = message;
    if (msg === "ping")
      this.outlet.say({ msg: "pong", ...(message.id === undefined ? {} : { id: message.id }) });
    else if (msg === "connect") this.#connect(message);
    else if (msg !== "pong") {
      if (this.#isConnected) this.#enqueue(message, text.length);
      else this.#refuse(new MessageError("Must connect first", message));
    }
  }

  #refuse({ reason, offendingMessage }: MessageError): void {
    this.outlet.say({
      msg: "error",
      reason,
      ...(offendingMessage === undefined ? {} : { offendingMessage }),
    });
    if (++this.#errors >= MOST_ERRORS) this.close();
  }

  #connect(message: ClientMessageOf<"connect">): void {
    if (this.#isConnected) this.#refuse(new MessageError("Already connected", message));
    else if (message.version === PROTOCOL_VERSION) {
      this.#isConnected = true;
      this.outlet.readsLists = message.lists === true;
      this.outlet.say({ msg: "connected", session: this.id });
      this.#subscriptions.startThoseForEverybody();
    } else {
      this.outlet.say({ msg: "failed", version: PROTOCOL_VERSION });
      this.close();
    }
  }

  #enqueue(message: QueuedMessage, length: number): void {
    this.#queue.add(message, length);
    if (this.isPaused || this.#queue.size < MOST_WAITING) return;
    this.isPaused = true;
    this.outlet.socket.pause();
  }

  #readOn(): void {
    if (!this.isPaused || this.#queue.size > MOST_WAITING / 2) return;
    this.isPaused = false;
    this.heardAt = Date.now();
    this.outlet.socket.resume();
  }

  #take(message: QueuedMessage, next: () => void): void {
    this.#readOn();
    if (message.msg === "method") void this.#call(message, next);
    else if (message.msg === "unsub") {
      this.#subscriptions.stop(message.id);
      next();
    } else
      runInTurn(() => {
        if (!this.#isClosed) this.#subscriptions.start(message);
        // A page subscribes to many things at once: their first documents go out together.
        if (this.#queue.size === 0) this.outlet.flush();
        next();
      });
  }

  /** The client hears of a call twice: once its writes' data has been sent, and with the result when they are safe. */
  async #call(message: ClientMessageOf<"method">, next: () => void): Promise<void> {
    const { id } = message;
    this.runningCalls++;
    const before = this.writes.count();
    let answer: Packet;
    try {
      const result = await this.#run(message, next).finally(next);
      answer = new Packet({ msg: "result", id, ...(result === undefined ? {} : { result }) });
      // Who has only read need not wait for the disk. A repeated call may have been carried out just now.
      if (this.writes.count() !== before || message.key !== undefined) await this.writes.durable();
    } catch (error) {
      const sent = toSentError(toCallerError(error, `method "${message.method}"`));
      answer = new Packet({ msg: "result", id, error: sent });
    }
    this.runningCalls--;
    if (this.#isClosed) return;
    this.#subscriptions.refresh();
    this.outlet.send({ msg: "updated", methods: [id] });
    this.outlet.say(answer);
  }

  #run(message: ClientMessageOf<"method">, unblock: () => void): Promise<unknown> {
    const { method, params = [], randomSeed, key } = message;
    return callMethod(method, params, {
      ...this.#caller,
      setUserId: (userId) => this.#setUser(userId),
      isSimulation: false,
      unblock,
      randomSeed,
      key,
    });
  }

  #setUser(userId: string | null): void {
    if (this.#caller.userId === userId) return;
    this.#caller.userId = userId;
    this.#subscriptions.userChanged();
  }
}
