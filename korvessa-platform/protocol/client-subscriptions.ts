import { MethodError } from "korvessa-platform/errors";
import type { Caller } from "korvessa-platform/methods/invocation";
import type { ClientMessageOf } from "korvessa-platform/protocol/client-messages";
import type { Outlet } from "korvessa-platform/protocol/outlet";
import { toSentError } from "korvessa-platform/protocol/server-messages";
import { ActiveSubscription, type Subscriber } from "korvessa-platform/publications/active-subscription";
import { catchUp } from "korvessa-platform/publications/delivery";
import { findPublication, publicationsForEverybody } from "korvessa-platform/publications/publish";
import type { PublicationBody } from "korvessa-platform/publications/publish";
import { Reader } from "korvessa-platform/publications/reader";

/** No screen needs nearly as many; a client that asks for more is broken or means harm. */
const MOST_SUBSCRIPTIONS = 1000;

const TOO_MANY = "too-many-subscriptions";

/** What a subscription asks for is kept as long as it lasts, several times over. In characters, of all together. */
const MOST_ASKED = 1_000_000;

/** So many documents may be kept for one client alone. What others watch too costs nothing more. */
const MOST_OWN_DOCUMENTS = 30_000;

type Asked = Readonly<{
  name: string;
  body: PublicationBody;
  params?: readonly unknown[];
  /** In characters. */
  size?: number;
}>;

/** The subscriptions of one client, by the ids that it gave them. Those that it never asked for have a symbol. */
export class ClientSubscriptions implements Subscriber {
  readonly #active = new Map<string | symbol, ActiveSubscription>();
  readonly #reader: Reader;

  constructor(
    readonly outlet: Outlet,
    readonly caller: Caller,
  ) {
    this.#reader = new Reader(outlet);
  }

  startThoseForEverybody(): void {
    for (const body of publicationsForEverybody())
      this.#start(Symbol("for everybody"), { name: "for everybody", body });
  }

  /** Why nothing further may be asked for, if that is so. */
  #refusalOf(size: number): MethodError | undefined {
    if (this.#active.size >= MOST_SUBSCRIPTIONS)
      return new MethodError(TOO_MANY, `More than ${MOST_SUBSCRIPTIONS} subscriptions`);
    const asked = [...this.#active.values()].reduce((sum, active) => sum + active.size, size);
    if (asked > MOST_ASKED) return new MethodError(TOO_MANY, "The terms of all subscriptions are too long");
    if (this.#reader.ownDocuments > MOST_OWN_DOCUMENTS)
      return new MethodError(TOO_MANY, "The other subscriptions hold too many documents");
    return undefined;
  }

  start({ id, name, params = [] }: ClientMessageOf<"sub">, size: number): void {
    // A client that is not sure whether it was heard may ask again.
    if (this.#active.has(id)) return;
    const body = findPublication(name);
    const refusal = body ? this.#refusalOf(size) : new MethodError(404, `Subscription "${name}" not found`);
    if (!body || refusal) this.#sayEnded(id, refusal);
    else this.#start(id, { name, body, params, size });
  }

  stop(id: string): void {
    this.#active.get(id)?.stop();
    this.#active.delete(id);
    this.#sayEnded(id);
  }

  ready({ id }: ActiveSubscription): void {
    if (typeof id === "string") this.outlet.send({ msg: "ready", subs: [id] });
  }

  stopped({ id }: ActiveSubscription, error?: MethodError): void {
    this.#active.delete(id);
    if (typeof id === "string") this.#sayEnded(id, error);
  }

  event({ id }: ActiveSubscription, event: unknown): void {
    if (typeof id === "string") this.outlet.say({ msg: "event", id, event });
  }

  #sayEnded(id: string, error?: MethodError): void {
    this.outlet.say({ msg: "nosub", id, ...(error && { error: toSentError(error) }) });
  }

  userChanged(): void {
    for (const subscription of this.#active.values()) subscription.userChanged();
  }

  /** Sends all that has changed for this client, now. */
  refresh(): void {
    for (const subscription of this.#active.values()) subscription.refresh();
    catchUp(this.#reader);
  }

  /** The connection is gone: nothing is sent any more. */
  abandon(): void {
    for (const subscription of this.#active.values()) subscription.abandon();
    this.#active.clear();
    this.#reader.close();
  }

  #start(id: string | symbol, { name, body, params = [], size = 0 }: Asked): void {
    const subscription = new ActiveSubscription(
      id,
      name,
      body,
      params,
      this.#reader,
      this.caller,
      this,
      size,
    );
    this.#active.set(id, subscription);
    subscription.start();
  }
}
