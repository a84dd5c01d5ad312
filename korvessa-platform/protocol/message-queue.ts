import type { ClientMessageOf } from "korvessa-platform/protocol/client-messages";

export type QueuedMessage = ClientMessageOf<"sub" | "unsub" | "method">;

/** Takes a message, and says through the callback when the next one may begin. */
export type TakeMessage = (message: QueuedMessage, next: () => void) => void;

/** What a message takes beside its text, roughly. */
const SIZE_OF_ONE = 500;

/**
 * Keeps the order in which one client has asked: each message waits until the one before it lets it begin.
 * So a login holds for the subscriptions sent after it.
 */
export class MessageQueue {
  #waiting: { message: QueuedMessage; size: number }[] = [];
  #isBusy = false;
  /** How much waits, in characters. */
  size = 0;

  constructor(readonly take: TakeMessage) {}

  add(message: QueuedMessage, length: number): void {
    const size = length + SIZE_OF_ONE;
    this.#waiting.push({ message, size });
    this.size += size;
    this.#proceed();
  }

  clear(): void {
    this.#waiting = [];
    this.size = 0;
  }

  #proceed(): void {
    if (this.#isBusy) return;
    const first = this.#waiting.shift();
    if (!first) return;
    this.size -= first.size;
    this.#isBusy = true;
    let isCurrent = true;
    this.take(first.message, () => {
      if (!isCurrent) return;
      isCurrent = false;
      this.#isBusy = false;
      // Who lets the next one begin may still be in the middle of a write.
      queueMicrotask(() => this.#proceed());
    });
  }
}
