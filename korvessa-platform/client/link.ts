import { fromServer, toServer } from "korvessa-platform/client/server-address";
import { readServerMessages } from "korvessa-platform/client/server-messages";
import type { ServerMessage } from "korvessa-platform/client/server-messages";
import { openSocket } from "korvessa-platform/client/socket";
import type { Socket } from "korvessa-platform/client/socket";
import { equals } from "korvessa-platform/ejson";
import { Dependency } from "korvessa-platform/reactivity/computation";

export type ConnectionStatus = Readonly<{
  /** "waiting" until the next attempt, "failed" when the server speaks another protocol, "offline" on request. */
  status: "connected" | "connecting" | "failed" | "waiting" | "offline";
  connected: boolean;
  /** How many attempts to connect again have begun since the connection was there. */
  retryCount: number;
  /** When the next attempt begins, in milliseconds since the epoch. */
  retryTime?: number;
}>;

export type LinkHandlers = Readonly<{
  connected(): void;
  received(message: ServerMessage): void;
  lost(): void;
}>;

const SECOND = 1000;
const FIRST_DELAY = 4 * SECOND;
const LONGEST_DELAY = 60 * SECOND;

/** Without a word from the server for this long, it is asked for one. */
const QUIET_FOR = 20 * SECOND;
const ANSWERS_WITHIN = 10 * SECOND;

/** The same for somebody who has just come back to the page, and waits. */
const ANSWERS_READER_WITHIN = 3.5 * SECOND;
/** What had arrived on a phone while it slept is read by then, and does not count as an answer. */
const IS_AWAKE_AFTER = 0.5 * SECOND;

/**
 * How long to wait before the next attempt. The span grows with each failure, and the moment within it is left
 * to chance: when a server starts again, its clients don't all come back in the same second.
 */
export const retryDelay = (retryCount: number): number =>
  Math.random() * Math.min(LONGEST_DELAY, FIRST_DELAY * 2 ** retryCount);

/** Keeps a websocket to the server open, and says how it stands. */
export class Link {
  readonly #dependency = new Dependency();
  #status: ConnectionStatus = { status: "connecting", connected: false, retryCount: 0 };
  #socket: Socket | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #waking: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly url: string,
    readonly handlers: LinkHandlers,
    readonly delay: (retryCount: number) => number = retryDelay,
  ) {
    this.#open(0);
  }

  /** A reactive source. */
  status(): ConnectionStatus {
    this.#dependency.depend();
    return this.#status;
  }

  get isConnected(): boolean {
    return this.#status.connected;
  }

  /** Takes a message of plain JSON values. */
  send(message: object): void {
    this.#socket?.send(toServer(JSON.stringify(message)));
  }

  /** Tries at once instead of waiting for the next attempt; does nothing to a connection that stands. */
  reconnect(): void {
    const { connected, status, retryCount } = this.#status;
    if (!connected && status !== "connecting") this.#open(status === "waiting" ? retryCount : 0);
  }

  /** For somebody who looks at the page again: a connection that has died meanwhile is replaced at once. */
  check(): void {
    if (this.#status.status === "waiting") this.reconnect();
    clearTimeout(this.#waking);
    this.#waking = setTimeout(() => {
      if (!this.isConnected) return;
      this.#ask(ANSWERS_READER_WITHIN, () => {
        this.retry();
        this.reconnect();
      });
    }, IS_AWAKE_AFTER);
  }

  /** Ends the connection until `reconnect` is called. */
  disconnect(): void {
    this.#end({ status: "offline", connected: false, retryCount: 0 });
  }

  #become(status: ConnectionStatus): void {
    if (equals(this.#status, status)) return;
    this.#status = status;
    this.#dependency.changed();
  }

  #open(retryCount: number): void {
    clearTimeout(this.#timer);
    this.#become({ status: "connecting", connected: false, retryCount });
    this.#socket = openSocket(this.url, {
      opened: () => this.send({ msg: "connect", version: "1", support: ["1"], lists: true }),
      received: (text) => this.#receive(text),
      lost: () => this.retry(),
    });
    this.#timer = setTimeout(() => this.retry(), ANSWERS_WITHIN);
  }

  #receive(text: string): void {
    let messages: readonly ServerMessage[];
    try {
      messages = readServerMessages(fromServer(text));
    } catch (error) {
      console.error(`${this.url} sent what cannot be read:`, error);
      this.retry();
      return;
    }
    this.#expectMore();
    for (const message of messages) this.#take(message);
  }

  #take(message: ServerMessage): void {
    if (message.msg === "ping") this.send({ msg: "pong", id: message.id });
    else if (message.msg === "connected") {
      this.#become({ status: "connected", connected: true, retryCount: 0 });
      this.handlers.connected();
    } else if (message.msg === "failed") this.#end({ status: "failed", connected: false, retryCount: 0 });
    else this.handlers.received(message);
  }

  #expectMore(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#ask(ANSWERS_WITHIN, () => this.retry()), QUIET_FOR);
  }

  #ask(within: number, giveUp: () => void): void {
    clearTimeout(this.#timer);
    this.send({ msg: "ping" });
    this.#timer = setTimeout(giveUp, within);
  }

  /** Gives this connection up and opens another one after a while, as if so many attempts had failed. */
  retry(retryCount = this.#status.retryCount): void {
    const delay = this.delay(retryCount);
    this.#end({ status: "waiting", connected: false, retryCount, retryTime: Date.now() + delay });
    this.#timer = setTimeout(() => this.#open(retryCount + 1), delay);
  }

  #end(status: ConnectionStatus): void {
    const wasConnected = this.#status.connected;
    clearTimeout(this.#timer);
    this.#socket?.close();
    this.#socket = undefined;
    this.#become(status);
    if (wasConnected) this.handlers.lost();
  }
}
