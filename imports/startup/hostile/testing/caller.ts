import { once } from "node:events";
import { stringify } from "korvessa-platform/ejson";
import { WebSocket } from "korvessa-vendor/ws";

/** With this code the server ends a connection that sends too much. */
const TOO_LARGE = 1009;

/** In milliseconds. What took longer is done again: the machine may have been busy with something else. */
const SUSPICIOUS = 100;
const TRIALS = 3;

/** A connection that says what it likes, and hears which of it was answered. */
export class Caller {
  #count = 0;
  readonly #open = new Map<string, () => void>();

  private constructor(readonly socket: WebSocket) {
    // What is refused altogether would cost nothing, and measure nothing.
    socket.on("close", (code) => {
      if (code === TOO_LARGE) throw new Error("The server has taken a message for too large");
      for (const id of this.#open.keys()) this.#answered(id);
    });
    socket.on("message", (data) => {
      const text = Buffer.isBuffer(data) ? data.toString() : "";
      const [, kind = "", id = ""] =
        /^\{"msg":"(result|nosub|ready|pong)","(?:id|subs)":\[?"(\w+)"/.exec(text) ?? [];
      if (kind === "ready") socket.send(stringify({ msg: "unsub", id }));
      else if (kind) this.#answered(id);
    });
  }

  static async connect(port: number): Promise<Caller> {
    const caller = new Caller(new WebSocket(`ws://127.0.0.1:${port}/websocket`));
    await once(caller.socket, "open");
    caller.socket.send(stringify({ msg: "connect", version: "1", support: ["1"], lists: false }));
    return caller;
  }

  /** As a member, or without a token as a visitor. */
  static async signIn(port: number, token: string | undefined): Promise<Caller> {
    const caller = await Caller.connect(port);
    if (token) await caller.send({ msg: "method", method: "login", params: [{ resume: token }] });
    return caller;
  }

  /** Whoever sends what cannot be read is sent away after some time. */
  get isClosed(): boolean {
    return this.socket.readyState === this.socket.CLOSED;
  }

  #answered(id: string): void {
    this.#open.get(id)?.();
    this.#open.delete(id);
  }

  /** Resolves with the answer, or when none can come; a subscription ends again as soon as all of it is there. */
  send(message: object): Promise<void> {
    if (this.isClosed) return Promise.resolve();
    const id = `m${++this.#count}`;
    // Of a message that it does not read the server answers only what stands in front.
    this.socket.send(stringify({ msg: "", id, ...message }));
    return new Promise((resolve) => this.#open.set(id, resolve));
  }

  /** The longest time in milliseconds for which the server answered nobody while the work was done: at best of a few times. */
  async watch(work: () => Promise<unknown>): Promise<number> {
    let best = Infinity;
    for (let trial = 0; trial < TRIALS && best > SUSPICIOUS; trial++)
      best = Math.min(best, await this.#pauseDuring(work()));
    return best;
  }

  async #pauseDuring(work: Promise<unknown>): Promise<number> {
    let [isOver, longest] = [false, 0];
    const end = work.finally(() => (isOver = true));
    while (!isOver) {
      if (this.isClosed) throw new Error("The server has ended the connection that watches it");
      const start = performance.now();
      await this.send({ msg: "ping" });
      longest = Math.max(longest, performance.now() - start);
    }
    await end;
    return longest;
  }
}
