import { once } from "node:events";
import { Agent, get, type IncomingMessage } from "node:http";
import { fileURLToPath } from "node:url";
import { Client } from "imports/startup/load-tests/testing/client";
import type { FilledEvent } from "imports/startup/load-tests/testing/members";
import { playParts, Stage } from "imports/startup/load-tests/testing/stage";
import { median } from "korvessa-platform/testing/measuring";
import { times } from "korvessa-vendor/lodash";

const AT_ONCE = 100;
const CALLS = 300;

const complain = (problem: string): never => {
  throw new Error(problem);
};

/** One visitor keeps asking for a hundred pages at a time, and looks at none of them. */
class Visitor {
  readonly #agent = new Agent({ keepAlive: true, maxSockets: AT_ONCE });
  readonly #asking: readonly Promise<void>[];
  #isOver = false;

  constructor(readonly port: number) {
    this.#asking = times(AT_ONCE, () => this.#ask());
  }

  async #ask(): Promise<void> {
    const headers = { accept: "text/html", "accept-encoding": "br" };
    while (!this.#isOver) {
      const asked = get({ port: this.port, path: "/meetings", headers, agent: this.#agent });
      const [page]: IncomingMessage[] = await once(asked, "response");
      if (page?.statusCode !== 200) complain(`A page was answered with ${page?.statusCode}`);
      page?.resume();
      if (page) await once(page, "end");
    }
  }

  async leave(): Promise<void> {
    this.#isOver = true;
    await Promise.all(this.#asking);
    this.#agent.destroy();
  }
}

async function measure(): Promise<number> {
  const stage = await Stage.open<FilledEvent>(fileURLToPath(import.meta.url));
  const { port, filled } = stage;
  const member = await Client.open(port, filled.members[0]?.token ?? "", () => {}, complain);
  const visitor = new Visitor(port);
  const waits: number[] = [];
  while (waits.length < CALLS) {
    const start = performance.now();
    await member.call("users.getCurrentTime", {});
    waits.push(performance.now() - start);
  }
  await visitor.leave();
  member.socket.removeAllListeners("close").close();
  await stage.close();
  return median(waits);
}

export const benches = [
  {
    name: "one visitor asks for 100 pages at a time: until a member's call is answered, in ms",
    goal: 20,
    atMost: true,
    measure,
  },
];

await playParts(async (folder) => {
  const { fillEvent } = await import("imports/startup/load-tests/testing/event");
  return fillEvent(folder, 1);
});
