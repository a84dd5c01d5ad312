import type { AsyncLocalStorage } from "node:async_hooks";
import type { IncomingHttpHeaders } from "node:http";
import { SeededIds } from "korvessa-platform/methods/seeded-ids";

/** A client's connection as methods and publications see it. */
export interface Connection {
  readonly id: string;
  readonly clientAddress: string;
  /** Milliseconds since 1970. */
  readonly openedAt: number;
  readonly httpHeaders: IncomingHttpHeaders;
  close(): void;
  onClose(callback: () => void): void;
}

/** Who asks: what methods and publications have in common. */
export interface Caller {
  userId: string | null;
  readonly connection: Connection | null;
  /** The only part of the application for which the user has signed in, as the application calls it; absent: all of it. */
  readonly realm?: string | undefined;
}

/** What the end of the connection at which a call arrives gives to the method. */
export interface MethodContext extends Caller {
  /** Signs the connection in as this user, or out; with a realm for that alone. */
  setUserId(userId: string | null, realm?: string): void;
  /** True where the client runs the method ahead of the server's answer. */
  readonly isSimulation: boolean;
  /** Lets the client's next calls begin before this one has ended. */
  unblock(): void;
  readonly randomSeed?: string | undefined;
  /** The same for each repeat of one call: it is carried out once and answered alike each time. */
  readonly key?: string | undefined;
  /** Code of this process makes the call, not a client. It may do so on behalf of one. */
  readonly isInner?: boolean | undefined;
}

/**
 * What a method's steps see as `this`. Each call has its own, so steps may add what later ones need; a layer
 * that does so names its fields by extending this interface.
 */
export interface MethodInvocation extends MethodContext {
  readonly documentIds?: SeededIds | undefined;
}

export class Invocation implements MethodInvocation {
  userId: string | null;
  readonly connection: Connection | null;
  readonly realm: string | undefined;
  readonly isSimulation: boolean;
  readonly randomSeed: string | undefined;
  readonly isInner: boolean;
  readonly documentIds: SeededIds | undefined;
  readonly #context: MethodContext;

  constructor(context: MethodContext, documentIds?: SeededIds) {
    this.userId = context.userId;
    this.connection = context.connection;
    this.realm = context.realm;
    this.isSimulation = context.isSimulation;
    this.randomSeed = context.randomSeed;
    this.isInner = context.isInner ?? false;
    this.documentIds =
      documentIds ?? (context.randomSeed === undefined ? undefined : new SeededIds(context.randomSeed));
    this.#context = context;
  }

  setUserId(userId: string | null, realm?: string): void {
    this.#context.setUserId(userId, realm);
    this.userId = userId;
  }

  unblock(): void {
    this.#context.unblock();
  }
}

/** Thrown where the current user is asked for although nobody is calling: in a job, at start-up, in a script. */
export class NoCallerError extends Error {
  override readonly name = "NoCallerError";

  constructor() {
    super("The current user is known only inside a method or a publication");
  }
}

const storage: AsyncLocalStorage<Caller | undefined> | undefined =
  KORVESSA_SIDE === "server" ? new (await import("node:async_hooks")).AsyncLocalStorage() : undefined;

/** In the browser, where only the synchronous part of a simulation has a caller. */
let simulating: Caller | undefined;

/** Runs a method or publication on behalf of the caller, on the server also past each `await`. */
export function runFor<Result>(caller: Caller | undefined, work: () => Result): Result {
  if (storage) return storage.run(caller, work);
  const outer = simulating;
  simulating = caller;
  try {
    return work();
  } finally {
    simulating = outer;
  }
}

export const currentCaller = (): Caller | undefined => (storage ? storage.getStore() : simulating);

/** The method call in which this code runs; nothing in a publication or outside. */
export function currentInvocation(): MethodInvocation | undefined {
  const caller = currentCaller();
  return caller instanceof Invocation ? caller : undefined;
}

/** The calling user's id, null for a visitor. Throws a `NoCallerError` where nobody is calling. */
export function callerId(): string | null {
  const caller = currentCaller();
  if (!caller) throw new NoCallerError();
  return caller.userId;
}

/** The context of a call that code makes by itself: on behalf of who called that code, or of nobody. */
export function innerInvocation(): Invocation {
  const outer = currentCaller();
  const outerCall = currentInvocation();
  const context: MethodContext = {
    userId: outer?.userId ?? null,
    connection: outer?.connection ?? null,
    realm: outer?.realm,
    isSimulation: outerCall?.isSimulation ?? false,
    setUserId: (userId, realm) => outerCall?.setUserId(userId, realm),
    unblock: () => {},
    isInner: true,
  };
  return new Invocation(context, outerCall?.documentIds);
}
