import { clone } from "korvessa-platform/ejson";
import type { MethodError } from "korvessa-platform/errors";
import { toCallerError } from "korvessa-platform/methods/caller-error";
import { runFor } from "korvessa-platform/methods/invocation";
import type { Caller } from "korvessa-platform/methods/invocation";
import { catchUp } from "korvessa-platform/publications/delivery";
import type { PublicationBody } from "korvessa-platform/publications/publish";
import type { Reader } from "korvessa-platform/publications/reader";
import type { Feed } from "korvessa-platform/publications/feed";
import { type Keeper, Subscription } from "korvessa-platform/publications/subscription";
import { runInTurn } from "korvessa-platform/turns";
import { Computation, nonreactive } from "korvessa-platform/reactivity/computation";

export type Subscriber = Readonly<{
  /** All that the subscriber gets at first has been sent. Called once. */
  ready(subscription: ActiveSubscription): void;
  /** The subscription has ended by itself, and its documents have left. */
  stopped(subscription: ActiveSubscription, error?: MethodError): void;
  event(subscription: ActiveSubscription, event: unknown): void;
}>;

const IN_TURN = { schedule: runInTurn };

/**
 * One subscription of a connection, from its first run to its end. Each run of the body has its own feeds; when
 * a later run knows what it brings, its feeds take the place of the earlier ones.
 */
export class ActiveSubscription implements Keeper {
  /** The run whose documents the subscriber has. */
  #shown: Subscription | undefined;
  /** A later run that is not ready yet. */
  #next: Subscription | undefined;
  #computation: Computation | undefined;
  #isOver = false;
  #wasReady = false;

  constructor(
    /** The name that its subscriber has given it. */
    readonly id: string | symbol,
    readonly name: string,
    readonly body: PublicationBody,
    readonly params: readonly unknown[],
    readonly reader: Reader,
    /** Who subscribes. Its user is another one after `userChanged`. */
    readonly caller: Caller,
    readonly subscriber: Subscriber,
    /** How much was asked for, in characters. */
    readonly size: number,
  ) {}

  start(): void {
    this.#computation = nonreactive(() => new Computation(() => this.#run(), IN_TURN));
    if (this.#isOver) this.#computation.stop();
  }

  /** Runs the body now if something that it has read has changed. */
  refresh(): void {
    this.#computation?.rerun();
    for (const feed of this.#shown?.feeds ?? []) feed.refresh?.();
  }

  /** Another user has signed in, or nobody: what the one before could see leaves at once. */
  userChanged(): void {
    this.#computation?.invalidate();
    this.#computation?.rerun();
    if (this.#next) this.#show(this.#next);
  }

  /** Ends the subscription; its documents leave the subscriber. */
  stop(): void {
    if (this.#isOver) return;
    this.#letGo();
    this.reader.replace(this.#shown?.feeds ?? [], []);
  }

  /** Ends the subscription of a connection that is gone, without sending anything. */
  abandon(): void {
    if (!this.#isOver) this.#letGo();
  }

  #letGo(): void {
    this.#isOver = true;
    this.#computation?.stop();
    this.#shown?.end();
    this.#drop(this.#next);
  }

  #run(): void {
    this.#drop(this.#next);
    const run = new Subscription(this.caller, this);
    if (this.#shown) this.#next = run;
    else this.#shown = run;
    try {
      const published = runFor(run, () => this.body.apply(run, clone([...this.params])));
      if (published instanceof Promise)
        published.then((later) => run.publish(later)).catch((error: unknown) => run.error(error));
      else run.publish(published);
    } catch (error) {
      run.error(error);
    }
  }

  entered(run: Subscription, feed: Feed): void {
    if (run === this.#shown) this.reader.replace([], [feed]);
  }

  ready(run: Subscription): void {
    this.#show(run);
  }

  event(event: unknown): void {
    this.subscriber.event(this, event);
  }

  #show(run: Subscription): void {
    if (this.#isOver) return;
    if (run === this.#next) {
      const previous = this.#shown;
      this.#shown = run;
      this.#next = undefined;
      previous?.end();
      this.reader.replace(previous?.feeds ?? [], run.feeds);
    }
    if (this.#wasReady || !run.isReady) return;
    this.#wasReady = true;
    catchUp(this.reader);
    this.subscriber.ready(this);
  }

  stopped(error?: unknown): void {
    this.stop();
    this.subscriber.stopped(
      this,
      error === undefined ? undefined : toCallerError(error, `publication "${this.name}"`),
    );
  }

  /** Forgets a run whose feeds nobody has come to read. */
  #drop(run: Subscription | undefined): void {
    this.#next = undefined;
    run?.end();
    for (const feed of run?.feeds ?? []) feed.closeIfUnused();
  }
}
