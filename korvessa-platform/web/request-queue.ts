import type { ServerResponse } from "node:http";
import type { Socket } from "node:net";

/** Browsers and proxies send the next request when they have their answer. Programs that do not wait send a few. */
const MOST_WAITING = 100;

type Waiting = { count: number; last: Promise<unknown> };

/**
 * Thousands of requests may have been read together. Each gets an error when the connection closes: to note for all of
 * them where it was made would take most of the time.
 */
function endAtOnce(socket: Socket): void {
  socket.prependOnceListener("close", () => {
    const { stackTraceLimit } = Error;
    Error.stackTraceLimit = 0;
    process.nextTick(() => (Error.stackTraceLimit = stackTraceLimit));
  });
  socket.destroy();
}

/**
 * Over one connection things are asked for one by one, also by whoever sends all requests at once: the next answer is
 * made when its client has taken the one before. A connection on which too many wait is ended, since each takes up memory
 * while it waits, and time when it is broken off.
 */
export class RequestQueue {
  readonly #waiting = new WeakMap<Socket, Waiting>();

  add(socket: Socket, response: ServerResponse, answer: () => Promise<void>): void {
    const waiting = this.#waiting.get(socket) ?? { count: 0, last: Promise.resolve() };
    this.#waiting.set(socket, waiting);
    if (++waiting.count > MOST_WAITING) {
      if (!socket.destroyed) endAtOnce(socket);
      return;
    }
    const taken = new Promise((resolve) => response.once("close", resolve));
    waiting.last = waiting.last.then(async () => {
      if (!socket.destroyed) await answer();
      await taken;
      waiting.count--;
    });
  }
}
