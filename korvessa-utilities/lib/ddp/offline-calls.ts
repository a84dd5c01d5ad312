import { userId } from "korvessa-platform/accounts/current-user";
import { stringify } from "korvessa-platform/ejson";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import type { MethodsStore } from "korvessa-utilities/lib/ddp/methods-store";

/** An equal call that is so old, in whole seconds, is taken for the same one. */
const SAME_WITHIN = 2;

const SECOND = 1000;

const DUPLICATE = "Duplicated entry found";

/** A call on its way, with its copy on the device. */
export class OfflineCall {
  readonly #stored: Promise<"stored" | "duplicate" | "failed">;

  constructor(
    readonly store: MethodsStore,
    readonly key: string,
    readonly methodName: string,
    args: object,
  ) {
    this.#stored = this.#keep(stringify(args));
  }

  async #keep(terms: string): Promise<"stored" | "duplicate" | "failed"> {
    const { store, key, methodName } = this;
    const methodDate = Date.now();
    const isSame = (age: number) => Math.abs(Math.trunc(age / SECOND)) <= SAME_WITHIN;
    try {
      await store.iterate(async (call) => {
        if (call.methodName === methodName && call.terms === terms && isSame(methodDate - call.methodDate))
          throw new Error(DUPLICATE);
      });
      logOffline(`Saving method: ${methodName} for offline sync`);
      await store.setItem(key, { methodName, terms, methodDate, userId: nonreactive(userId) });
      return "stored";
    } catch (error) {
      if (error instanceof Error && error.message === DUPLICATE) {
        logOffline(`NOT saving method: ${methodName} for offline sync, because we found an duplicate`);
        return "duplicate";
      }
      console.error(`The call ${methodName} could not be kept on the device:`, error);
      return "failed";
    }
  }

  /** The server has answered: the copy has nothing left to do, also when it is stored only now. */
  async answered(): Promise<void> {
    if ((await this.#stored) === "stored") await this.store.removeItem(this.key);
  }

  /** Whether the device will make the call again when the connection is back. */
  isKept = async (): Promise<boolean> => (await this.#stored) !== "failed";
}
