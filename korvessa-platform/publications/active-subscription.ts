import { clone } from "korvessa-platform/ejson";
import type { MethodError } from "korvessa-platform/errors";
import { toCallerError } from "korvessa-platform/methods/caller-error";
import { runFor } from "korvessa-platform/methods/invocation";
import type { Caller } from "korvessa-platform/methods/invocation";
import { catchUp } from "korvessa-platform/publications/delivery";
import type { PublicationBody } from "korvessa-platform/publications/publish";
import type { Reader } from "korvessa-platform/publications/reader";
import { Subscription } from "korvessa-platform/publications/subscription";
import { runInTurn } from "korvessa-platform/turns";
import { Computation, nonreactive } from "korvessa-platform/reactivity/computation";

export type SubscriptionHandlers = Readonly<{
  /** All that the subscriber gets at first has been sent. Called once. */
  ready(): void;
  /** The subscription has ended by itself, and its documents have left. */
  stopped(error?: MethodError): void;
  event(event: unknown): void;
}>;

/**
 * One subscription of a connection, from its first run to its end. Each run of the body has its own feeds; when
 * a later run knows what it brings, its feeds take the place of the earlier ones.
 */
export class ActiveSubscription {
  /** The run whose documents the subscriber has. */
  #shown: Subscription | undefined;
  /** A later run that is not ready yet. */
  #next: Subscription | undefined;
  #computation: Computation | undefined;
  #isOver = false;
  #wasReady = false;

  constructor(
    readonly name: string,
    readonly body: PublicationBody,
    readonly params: readonly unknown[],
    readonly reader: Reader,
    /** Who subscribes. Its user is another one after `userChanged`. */
    readonly caller: Caller,
    readonly handlers: SubscriptionHandlers,
  ) {}

  start(): void {
    this.#computation = nonreactive(() => new Computation(() => this.#run(), { schedule: runInTurn }));
    if (this.#isOver) this.#computation.stop();
  }

  /** Runs the body now if something that it has read has changed. */
  refresh(): void {
    this.#computation?.rerun();
    for (const feed of this.#shown?.feeds ?? []) feed.refresh?.();
  }

  /** Another user has signed in, or nobody: what the one before him could see leaves at once. */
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
    const run: Subscription = new Subscription(this.caller, {
      entered: (feed) => {
        if (run === this.#shown) this.reader.replace([], [feed]);
      },
      ready: () => this.#show(run),
      stopped: (error) => this.#fail(error),
      event: this.handlers.event,
    });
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
    this.handlers.ready();
  }

  #fail(error: unknown): void {
    this.stop();
    this.handlers.stopped(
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
