import type { CollectionLoader } from "korvessa-platform/collection/registry";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const ATTEMPTS = 5;
const WAIT = 2000;

/** Collections that come together. */
class Bundle {
  #state: "missing" | "coming" | "here" | "failed" = "missing";
  #arrival = Promise.resolve();

  constructor(readonly fetch: () => Promise<unknown>) {}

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
        _console.error("Loading collections has failed:", error);
        if (attempt === ATTEMPTS) this.#state = "failed";
        else await new Promise((resolve) => setTimeout(resolve, WAIT));
      }
    }
  }
}

const programme = new Bundle(() => import("korvessa-collections/collections/programme"));
const others = new Bundle(() => import("korvessa-collections/collections"));

const PROGRAMME: ReadonlySet<string> = new Set([
  COLLECTIONS_NAMES.LABEL_SETS,
  COLLECTIONS_NAMES.LABELS,
  COLLECTIONS_NAMES.MEETINGS,
  COLLECTIONS_NAMES.MEETINGS_CALENDARS,
  COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS,
  COLLECTIONS_NAMES.MEETINGS_ROLES,
  COLLECTIONS_NAMES.MEETINGS_SEARCH,
  COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS,
  COLLECTIONS_NAMES.NOTES,
  COLLECTIONS_NAMES.ORGANIZATIONS,
  COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES_SEARCH,
  COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
  COLLECTIONS_NAMES.RESOURCES_LOCATIONS,
  COLLECTIONS_NAMES.RESOURCES_LOCATIONS_SEARCH,
]);

/** Fetches the code of collections that the page has not brought with it. */
export const bringCollection: CollectionLoader = (name) => (PROGRAMME.has(name) ? programme : others).bring();

/** Fetches all that is missing. A page does so when it has nothing else to do: actions may need any collection. */
export const bringAllCollections = async (): Promise<void> => others.bring();
