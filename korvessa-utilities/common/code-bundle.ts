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

type Load<Part> = () => Promise<Readonly<{ default: Part }>>;

/** Parts of the page that have names. The code of each comes when somebody first needs it. */
export class LazyModules<Part> {
  readonly #present = new Map<string, Part>();
  readonly #bundles: ReadonlyMap<string, CodeBundle>;

  constructor(loads: Readonly<Partial<Record<string, Load<Part>>>>) {
    const bundleOf = (name: string, load: Load<Part>) =>
      new CodeBundle(async () => void this.#present.set(name, (await load()).default));
    this.#bundles = new Map(
      Object.entries(loads).flatMap(([name, load]) => (load ? [[name, bundleOf(name, load)] as const] : [])),
    );
  }

  /** Hands in parts whose code is here already. */
  provide(parts: Readonly<Record<string, Part>>): void {
    for (const [name, part] of Object.entries(parts)) this.#present.set(name, part);
  }

  has(name: string): boolean {
    return this.#present.has(name) || this.#bundles.has(name);
  }

  /** Fetches these parts in one go; answers nothing when all are there. What could not be fetched is left to `find`. */
  bring(names: Iterable<string>): Promise<unknown> | undefined {
    const wanted = [...new Set(names)].flatMap((name) => this.#bundles.get(name) ?? []);
    const coming = wanted.flatMap((bundle) => (bundle.hasFailed ? [] : (bundle.bring() ?? [])));
    return coming.length > 0 ? Promise.all(coming) : undefined;
  }

  /**
   * The part of that name; nothing when there is none. While its code is on the way, the promise of its arrival is
   * thrown: the `Suspense` around the part waits for it.
   */
  find(name: string): Part | undefined {
    const coming = this.#bundles.get(name)?.bring();
    if (coming) throw coming;
    return this.#present.get(name);
  }
}
