import type { Props } from "korvessa-ui/containers/helpers/container";
import { ManagedHandle } from "korvessa-utilities/lib/ddp/subscription-manager";
import type Subscriber from "korvessa-utilities/lib/ddp/subscriber";

/** A part of a list, as the server was asked for it. */
export type Page = Readonly<{
  /** Tells searches apart, whatever page of them is open. */
  filterId: string;
  /** Tells lists apart: one goes on when it is searched anew for what has come or gone. */
  listId?: string;
  limit: unknown;
  skip: number;
  terms: Props;
  resultId: string;
}>;

/** Ends a subscription at once, unless somebody else has the same. */
function end(subscriber: Subscriber): void {
  subscriber.stop();
  for (const subscription of subscriber.subscriptions)
    if (subscription instanceof ManagedHandle && subscription.shared.isUnused) subscription.stopNow();
}

/** The pages of a list that have been opened since it was searched last. */
export class OpenedPages {
  #pages: readonly Page[] = [];
  #subscribers: readonly Subscriber[] = [];
  #isAnswered = false;
  /** The answers that the list showed before. */
  earlier: readonly string[] = [];
  /** What is over, but still shown. */
  #outgoing: readonly Subscriber[] = [];

  /** Answers all pages that belong together, in their order. What is asked anew brings the pages that were open. */
  open(
    page: Page,
    belongsTo: (other: Page) => boolean,
    isOver: (other: Page) => boolean,
    askAnew: (other: Page) => readonly Page[] = () => [],
  ): readonly Page[] {
    if (!this.#pages.every(belongsTo)) {
      const over = this.#pages.some(isOver) ? this.#subscribers : [];
      // What was never answered was never shown.
      if (this.#isAnswered) [this.earlier, this.#outgoing] = [this.resultIds, over];
      else over.forEach(end);
      [this.#pages, this.#subscribers, this.#isAnswered] = [this.#pages.flatMap(askAnew), [], false];
    }
    const others = this.#pages.filter(({ skip }) => skip !== page.skip);
    this.#pages = [...others, page].toSorted((one, other) => one.skip - other.skip);
    return this.#pages;
  }

  get resultIds(): readonly string[] {
    return this.#pages.map(({ resultId }) => resultId);
  }

  /** The answers that the list can show, the best first: those of before until all present ones are there. */
  get answers(): readonly (readonly string[])[] {
    return this.#isAnswered ? [this.resultIds, this.earlier] : [this.earlier, this.resultIds];
  }

  /** The subscriptions of the present pages. They must be asked for anew in each run. */
  follow(subscribers: readonly Subscriber[]): void {
    this.#subscribers = subscribers;
  }

  /** The present pages can be shown: what was there before them ends. */
  replaceEarlier(): void {
    this.#isAnswered = true;
    const outgoing = this.#outgoing;
    this.#outgoing = [];
    outgoing.forEach(end);
  }
}
