import type { ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { othersTurn } from "korvessa-platform/turns";

/** Browsers and proxies send the next request when they have their answer. Programs that do not wait send a few. */
const MOST_WAITING = 100;

type Waiting = { count: number; last: Promise<unknown> };

/** Says of a request that what follows on its connection is none, so that nobody reads it. */
const NOTHING_FOLLOWS = 2;

/**
 * Thousands of requests may have come together, and Node.js would make an object of each, though the connection is over.
 * Nothing else stops its parser; where that has another form one day, they only cost more time.
 */
function endAtOnce(socket: Socket): void {
  const parser: unknown = Reflect.get(socket, "parser");
  if (typeof parser === "object" && parser) Object.assign(parser, { onIncoming: () => NOTHING_FOLLOWS });
  socket.destroy();
}

/**
 * Over one connection things are asked for one by one, also by whoever sends all requests at once: the next answer is
 * made when its client has taken the one before, and others have had their turn. A connection on which too many wait is
 * ended.
 */
export class RequestQueue {
  readonly #waiting = new WeakMap<Socket, Waiting>();

  add(socket: Socket, response: ServerResponse, answer: () => Promise<void>): void {
    const waiting = this.#waiting.get(socket) ?? { count: 0, last: Promise.resolve() };
    this.#waiting.set(socket, waiting);
    if (++waiting.count > MOST_WAITING) {
      endAtOnce(socket);
      return;
    }
    const isFirst = waiting.count === 1;
    const taken = new Promise((resolve) => response.once("close", resolve));
    waiting.last = waiting.last.then(async () => {
      if (!isFirst) await othersTurn();
      if (!socket.destroyed) await answer();
      await taken;
      waiting.count--;
    });
  }
}
