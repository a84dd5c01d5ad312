import { _console } from "korvessa-utilities/common/console";

const ATTEMPTS = 5;
const WAIT = 2000;

/** Code that the browser fetches when somebody first needs it. */
export class CodeBundle {
  #state: "missing" | "coming" | "here" | "failed" = "missing";
  #arrival = Promise.resolve();

  constructor(readonly fetch: () => Promise<unknown>) {}

  /** The last attempt was in vain, and nobody has heard of it yet. */
  get hasFailed(): boolean {
    return this.#state === "failed";
  }

  /** Answers nothing when everything is there. After a failure it says so once, then begins anew. */
  bring(): Promise<void> | undefined {
    if (this.#state === "here") return undefined;
    if (this.#state === "failed") {
      this.#state = "missing";
      throw new Error("A part of the application could not be loaded. Check the connection and try again.");
    }
    if (this.#state === "missing") this.#arrival = this.#begin();
    return this.#arrival;
  }

  /** Phones lose the connection: the code is asked for several times before anybody hears of it. */
  async #begin(): Promise<void> {
    this.#state = "coming";
    for (let attempt = 1; this.#state === "coming"; attempt++) {
      try {
        await this.fetch();
        this.#state = "here";
      } catch (error) {
        _console.error("Loading code has failed:", error);
        if (attempt === ATTEMPTS) this.#state = "failed";
        else await new Promise((resolve) => setTimeout(resolve, WAIT));
      }
    }
  }
}
