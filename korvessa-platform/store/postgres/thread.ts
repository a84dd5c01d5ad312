import { type MessagePort, Worker, receiveMessageOnPort, MessageChannel } from "node:worker_threads";
import {
  type Reply,
  type Request,
  type ThreadData,
  UNREACHABLE,
} from "korvessa-platform/store/postgres/messages";

type Running = Readonly<{ worker: Worker; port: MessagePort }>;

const noAnswer = (message: string): Reply => ({
  refusal: { message, code: UNREACHABLE },
  at: 0,
  connection: "",
});

/** A connection to the database in a thread of its own, whose replies this one waits for. */
export class ConnectionThread {
  #running: Running;
  #isClosed = false;
  readonly #signal = new SharedArrayBuffer(4);
  readonly #flag = new Int32Array(this.#signal);

  constructor(
    readonly url: string,
    readonly program: string,
    readonly writer: string,
  ) {
    this.#running = this.#start();
  }

  #start(): Running {
    const { port1: port, port2 } = new MessageChannel();
    const workerData: ThreadData = {
      url: this.url,
      writer: this.writer,
      signal: this.#signal,
      port: port2,
    };
    const worker = new Worker(this.program, { workerData, transferList: [port2] });
    worker.unref();
    port.unref();
    worker.on("error", (error) => console.error("The database's thread has failed:", error));
    return { worker, port };
  }

  /** Hands statements over and waits for all they bring. */
  ask(request: Request): Reply {
    // Who still works when the server stops would else wait for ever, and keep it from ending.
    if (this.#isClosed) return noAnswer("it is closed");
    Atomics.store(this.#flag, 0, 0);
    this.#running.port.postMessage(request);
    // The call for an earlier reply may come late, and wake this one for nothing.
    while (Atomics.load(this.#flag, 0) === 0) Atomics.wait(this.#flag, 0, 0);
    const received: { message: Reply } | undefined = receiveMessageOnPort(this.#running.port);
    if (received) return received.message;
    this.#running = this.#start();
    return noAnswer("its thread has ended");
  }

  async close(): Promise<void> {
    this.#isClosed = true;
    const { worker, port } = this.#running;
    worker.ref();
    const ended = new Promise((resolve) => worker.once("exit", resolve));
    port.postMessage("close");
    await ended;
    port.close();
  }
}
