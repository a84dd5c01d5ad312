import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";

const HELPER = "members";

/** A process of the benchmark's own program that does what it is told, and answers each question. */
export class Helper<Order extends object, Answer> {
  readonly #process: ChildProcess;

  constructor(program: string) {
    this.#process = fork(program, [HELPER], { execArgv: [] });
  }

  tell(order: Order): void {
    this.#process.send(order);
  }

  ask(order: Order): Promise<Answer> {
    return new Promise((resolve, reject) => {
      const end = (): void => reject(new Error("A process of members has ended"));
      this.#process.once("exit", end);
      this.#process.once("message", (answer: Answer) => {
        this.#process.off("exit", end);
        resolve(answer);
      });
      this.#process.send(order);
    });
  }

  stop(): void {
    this.#process.kill();
  }
}

/** What such a process does, from its start to its end. An order that is answered with nothing was only told. */
export function help<Order>(obey: (order: Order) => Promise<object | void>): void {
  if (process.argv[2] !== HELPER) return;
  process.on("disconnect", () => process.exit());
  process.on("message", (order: Order) => {
    void obey(order).then((answer) => answer && process.send?.(answer));
  });
}
