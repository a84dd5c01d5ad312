import type { IncomingHttpHeaders } from "node:http";
import { MethodError } from "korvessa-platform/errors";
import { callMethod } from "korvessa-platform/methods/call-method";
import { toCallerError } from "korvessa-platform/methods/caller-error";
import type { Connection } from "korvessa-platform/methods/invocation";
import { seedOfCall } from "korvessa-platform/methods/seeded-ids";
import { findAsked, MessageError, readClientMessage } from "korvessa-platform/protocol/client-messages";
import type { ClientMessage, ClientMessageOf } from "korvessa-platform/protocol/client-messages";
import { ClientSubscriptions } from "korvessa-platform/protocol/client-subscriptions";
import { MessageQueue } from "korvessa-platform/protocol/message-queue";
import type { QueuedMessage, Wish } from "korvessa-platform/protocol/message-queue";
import type { Outlet } from "korvessa-platform/protocol/outlet";
import { Packet } from "korvessa-platform/protocol/packet";
import { toSentError } from "korvessa-platform/protocol/server-messages";
import { setting } from "korvessa-platform/settings";
import { TimeBudget } from "korvessa-platform/protocol/time-budget";
import { runAll } from "korvessa-platform/run-all";
import { runInTurn } from "korvessa-platform/turns";
import { randomId } from "korvessa-platform/random";
import { limitMessages } from "korvessa-vendor/ws/limit-messages";

const PROTOCOL_VERSION = "1";

/** After so many messages that cannot be read the client is disconnected. */
const MOST_ERRORS = 20;

/** A client hears what could not be read only if it is short: nobody is made to send large things back. */
const LONGEST_ECHO = 1000;

/** In characters. Signs of life are answered at once, however many come: none may take long to be read. */
const LONGEST_SIGN = 1000;

/** In characters. A client that sends more than is carried out has to wait. */
const MOST_WAITING = 4_000_000;

/** So many calls of one client are carried out beside each other; the next ones wait. */
const MOST_CALLS = 50;

const MEGABYTE = 1024 * 1024;

/** In bytes. Larger things are uploaded as files. Whole pages and lists come only from those who look after an event. */
const LARGEST_MESSAGE = setting("public.isAdmin") ? 8 * MEGABYTE : MEGABYTE;

/** A visitor signs in, signs up and reads: nobody has to take more from somebody unknown. */
export const LARGEST_OF_VISITORS = 128 * 1024;

/** For so many milliseconds one client's subscriptions are started before others have their turn. */
const LONGEST_PAGE = 20;

/** What those who answer calls must know of the writes to the store. */
export type Writes = Readonly<{
  /** How many there have been. */
  count(): number;
  /** Settles when all of them would survive a power cut. */
  durable(): Promise<void>;
}>;

/** A call lets the next one begin when it says so, or at the latest when it ends. */
function once(work: () => void): () => void {
  let isDone = false;
  return () => {
    if (!isDone) work();
    isDone = true;
  };
}

/** One client's conversation, from its "connect" until the connection is gone. */
export class Session implements Connection {
  readonly id = randomId();
  readonly openedAt = Date.now();
  /** When the client was last heard, in milliseconds since the epoch. */
  heardAt = Date.now();
  runningCalls = 0;
  /** True while so much waits that nothing more is read from the client. */
  isPaused = false;
  readonly #caller: { userId: string | null; realm?: string | undefined; readonly connection: Connection } = {
    userId: null,
    connection: this,
  };
  readonly #subscriptions: ClientSubscriptions;
  readonly #budget = new TimeBudget();
  readonly #queue = new MessageQueue(
    (message, next, size) => this.#take(message, next, size),
    this.#budget,
    () => this.#caller.userId === null,
  );
  readonly #closings: (() => void)[] = [];
  #isConnected = false;
  #isFinishing = false;
  #isClosed = false;
  #errors = 0;
  /** Lets the next message begin when fewer calls are being carried out. */
  #held: (() => void) | undefined;

  constructor(
    readonly outlet: Outlet,
    readonly clientAddress: string,
    readonly httpHeaders: IncomingHttpHeaders,
    readonly writes: Writes,
  ) {
    this.#subscriptions = new ClientSubscriptions(outlet, this.#caller);
  }

  /** A client may keep the connection open for a while: nothing that still comes is carried out. */
  close(): void {
    this.finish();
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
      message = this.#budget.spend(() => readClientMessage(text));
      const isSign = message.msg === "ping" || message.msg === "pong";
      if (isSign && text.length > LONGEST_SIGN) throw new MessageError(`Too long a "${message.msg}"`);
    } catch (error) {
      if (!(error instanceof MessageError)) throw error;
      this.#refuse(text.length > LONGEST_ECHO ? new MessageError(error.reason) : error);
      if (this.#isConnected) this.#answerUnread(text, error.reason);
      return;
    }
    const { msg } = message;
    if (msg === "ping")
      this.outlet.say({ msg: "pong", ...(message.id === undefined ? {} : { id: message.id }) });
    else if (msg === "connect") this.#connect(message);
    else if (msg !== "pong") {
      if (this.#isConnected) this.#enqueue(message, text.length);
      else this.#refuse(new MessageError("Must connect first"));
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

  #answerUnread(text: string, reason: string): void {
    const asked = findAsked(text);
    if (!asked) return;
    const { msg, id } = asked;
    const error = toSentError(new MethodError("bad-request", reason));
    if (msg === "method") this.outlet.send({ msg: "updated", methods: [id] });
    this.outlet.say({ msg: msg === "method" ? "result" : "nosub", id, error });
  }

  #connect(message: ClientMessageOf<"connect">): void {
    if (this.#isConnected) this.#refuse(new MessageError("Already connected"));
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

  #take(message: QueuedMessage, next: () => void, size: number): void {
    this.#readOn();
    if (message.msg === "method")
      void this.#call(
        message,
        once(() => this.#proceed(next)),
      );
    else if (message.msg === "unsub") {
      this.#subscriptions.stop(message.id);
      next();
    } else this.#subscribe({ message, size }, next);
  }

  /** A page subscribes to many things at once: their first documents go out together. */
  #subscribe(first: Wish, next: () => void): void {
    let wish: Wish | undefined = first;
    let spent = 0;
    runInTurn(() => {
      const start = performance.now();
      if (wish && !this.#isClosed) this.#start(wish);
      spent += performance.now() - start;
      wish = spent < LONGEST_PAGE ? this.#queue.takeSubscription() : undefined;
      this.#readOn();
      if (wish) return true;
      this.outlet.flush();
      next();
      return false;
    });
  }

  #start({ message, size }: Wish): void {
    this.#budget.spend(() => this.#subscriptions.start(message, size));
  }

  #proceed(next: () => void): void {
    if (this.runningCalls < MOST_CALLS) next();
    else this.#held = next;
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
    this.#held?.();
    this.#held = undefined;
    if (this.#isClosed) return;
    this.#subscriptions.refresh();
    this.outlet.send({ msg: "updated", methods: [id] });
    this.outlet.say(answer);
  }

  #run(message: ClientMessageOf<"method">, unblock: () => void): Promise<unknown> {
    const { method, params = [], randomSeed, key } = message;
    const context = {
      ...this.#caller,
      setUserId: (userId: string | null, realm?: string) => this.#setUser(userId, realm),
      isSimulation: false,
      unblock,
      randomSeed: randomSeed ?? (key === undefined ? undefined : seedOfCall(method, key)),
      key,
    };
    return this.#budget.spend(() => callMethod(method, params, context));
  }

  #setUser(userId: string | null, realm: string | undefined): void {
    if (this.#caller.userId === userId && this.#caller.realm === realm) return;
    this.#caller.userId = userId;
    this.#caller.realm = realm;
    limitMessages(this.outlet.socket, userId === null ? LARGEST_OF_VISITORS : LARGEST_MESSAGE);
    this.#subscriptions.userChanged();
  }
}
