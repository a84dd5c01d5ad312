import { afterwards } from "korvessa-platform/afterwards";
import type { ClientMessageOf } from "korvessa-platform/protocol/client-messages";
import type { TimeBudget } from "korvessa-platform/protocol/time-budget";
import { beginCall } from "korvessa-platform/turns";

export type QueuedMessage = ClientMessageOf<"sub" | "unsub" | "method">;

/** Takes a message of this size, and says through the callback when the next one may begin. */
export type TakeMessage = (message: QueuedMessage, next: () => void, size: number) => void;

/** A subscription that a client has asked for, with the size of its message. */
export type Wish = Readonly<{ message: ClientMessageOf<"sub">; size: number }>;

/** What a message takes beside its text, roughly. */
const SIZE_OF_ONE = 500;

/**
 * Keeps the order in which one client has asked: each message waits until the one before it lets it begin.
 * So a login holds for the subscriptions sent after it. Who has used up their time waits longer.
 */
export class MessageQueue {
  #waiting: { message: QueuedMessage; size: number }[] = [];
  #isBusy = false;
  /** How much waits, in characters. */
  size = 0;

  constructor(
    readonly take: TakeMessage,
    readonly budget: TimeBudget,
    readonly isVisitors = () => false,
  ) {}

  add(message: QueuedMessage, length: number): void {
    const size = length + SIZE_OF_ONE;
    this.#waiting.push({ message, size });
    this.size += size;
    this.#proceed();
  }

  /** The next message if it is a subscription too, for who has begun with one: a page asks for many things at once. */
  takeSubscription(): Wish | undefined {
    const { message, size = 0 } = this.#waiting[0] ?? {};
    if (message?.msg !== "sub" || this.budget.wait > 0) return undefined;
    this.#waiting.shift();
    this.size -= size;
    return { message, size };
  }

  clear(): void {
    this.#waiting = [];
    this.size = 0;
  }

  #proceed(): void {
    if (this.#isBusy) return;
    const [first] = this.#waiting;
    if (!first) return;
    this.#isBusy = true;
    const { wait } = this.budget;
    if (wait > 0) setTimeout(() => this.#begin(first.message), wait);
    else this.#begin(first.message);
  }

  /** What is carried out only once takes longer, and a hall may sign up at one moment: others get their turn beside it. */
  #begin(message: QueuedMessage): void {
    const isOnce = message.msg === "method" && message.key !== undefined;
    beginCall(`${this.isVisitors()} ${isOnce}`, () => this.#takeFirst());
  }

  #takeFirst(): void {
    const first = this.#waiting.shift();
    if (!first) {
      this.#isBusy = false;
      return;
    }
    this.size -= first.size;
    let isCurrent = true;
    const next = (): void => {
      if (!isCurrent) return;
      isCurrent = false;
      this.#isBusy = false;
      // Who lets the next one begin may still be in the middle of a write, which may begin anew.
      afterwards(() => this.#proceed());
    };
    this.take(first.message, next, first.size);
  }
}
