import { reportErrorsOf } from "korvessa-platform/client/callbacks";
import { INVOCATION_FAILED } from "korvessa-platform/client/calls";
import type { ServerConnection } from "korvessa-platform/client/connection";
import { isFields, parse, stringify } from "korvessa-platform/ejson";
import { LEFT_TO_OWNER, MethodError } from "korvessa-platform/errors";
import { isServersFault } from "korvessa-platform/methods/caller-error";
import { randomSecret } from "korvessa-platform/random";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

/** Where the session outlives the page: the browser's local storage, which its tabs share. */
export type SessionStorage = Pick<Storage, "getItem" | "setItem" | "removeItem">;

/** With a realm the sign-in holds there alone. At `doubtedAt` a new password can be chosen: others may know the present one. */
export type LoginHook = (
  login: Readonly<{ type: string; realm?: string | undefined; doubtedAt?: string | undefined }>,
) => void;

/** Hears why a session has ended, where the user can do something about it. */
export type LogoutHook = (reason?: string) => void;

type StoredSession = Readonly<{ id: string; token: string }>;

/** Where in the storage the session stands. */
export const SESSION_KEY = "korvessa.session";
/** Where the browser's name stands. */
export const BROWSER_KEY = "korvessa.browser";

/** Who is signed in on a client's connection, across reconnecting, reloading and tabs. */
export class LoginSession {
  readonly #isLoggingIn = new ReactiveVariable(false);
  readonly #isLoggingOut = new ReactiveVariable(false);
  readonly #loginHooks = new Set<LoginHook>();
  readonly #logoutHooks = new Set<LogoutHook>();
  /** The token under which the present connection is signed in. */
  #token: string | undefined;
  #realm: string | undefined;
  #hasResumed = false;

  constructor(
    readonly connection: ServerConnection,
    readonly storage: SessionStorage,
  ) {
    const stored = this.#read();
    if (stored) {
      connection.setUserId(stored.id);
      this.#isLoggingIn.set(true);
    }
    connection.resumeWith((callFirst) => this.#resume((token) => callFirst("login", [{ resume: token }])));
  }

  /** Reactive sources. */
  isLoggingIn = (): boolean => this.#isLoggingIn.get();
  isLoggingOut = (): boolean => this.#isLoggingOut.get();

  /** Whether the server has said that this user is signed in here, and not for one realm alone. */
  isWhole = (userId: string | undefined): boolean =>
    this.#token !== undefined &&
    this.#realm === undefined &&
    nonreactive(() => this.connection.userId()) === userId;

  /** For plain requests to this server, which have no connection that says who asks. Nothing for visitors. */
  token = (): string | undefined => this.#token ?? this.#read()?.token;

  /** The name by which the server knows this browser again, also when its user has signed out. */
  browser(): string {
    const known = this.storage.getItem(BROWSER_KEY);
    if (known) return known;
    const name = randomSecret();
    this.storage.setItem(BROWSER_KEY, name);
    return name;
  }

  /** Called after each sign-in; `type` is "resume" when the page has taken up a stored session. */
  onLogin(hook: LoginHook): () => void {
    this.#loginHooks.add(hook);
    return () => this.#loginHooks.delete(hook);
  }

  onLogout(hook: LogoutHook): () => void {
    this.#logoutHooks.add(hook);
    return () => this.#logoutHooks.delete(hook);
  }

  /** Signs in with what one of the server's ways to sign in understands. */
  async logIn(type: string, options: object): Promise<void> {
    this.#isLoggingIn.set(true);
    let answer: unknown;
    try {
      answer = await this.#call("login", [{ ...options, browser: this.browser() }]);
      this.#accept(answer);
    } finally {
      this.#isLoggingIn.set(false);
    }
    const doubtedAt = isFields(answer) ? answer["doubtedAt"] : undefined;
    this.#tellLogin(type, typeof doubtedAt === "string" ? doubtedAt : undefined);
  }

  /**
   * Signs out. Without a connection that is done here at once, and at the server when it can be reached. Until the server
   * has heard of it, the signal can take it back.
   */
  async logOut(signal?: AbortSignal): Promise<void> {
    this.#isLoggingOut.set(true);
    try {
      const isDone = !this.#isCutOff() && (await this.#leave());
      if (!isDone) {
        signal?.throwIfAborted();
        this.#finishElsewhere();
      }
      this.#forget();
    } finally {
      this.#isLoggingOut.set(false);
    }
  }

  /** Another tab has signed in or out. */
  async follow(): Promise<void> {
    const stored = this.#read();
    if (stored?.token === this.#token) return;
    if (stored) {
      this.#hasResumed = false;
      await this.#resume((token) => this.#call("login", [{ resume: token }]));
    } else {
      this.#forget();
      await this.#leave();
    }
  }

  /**
   * Tells the server that this connection is a visitor's now. It may have ended the connection already, and the next one
   * begins with what is stored by then: this call must not follow there, where it would end another tab's new session.
   * Answers whether the server has heard it.
   */
  async #leave(): Promise<boolean> {
    try {
      await this.connection.callAsync("logout", [], { wait: true, noRetry: true });
      return true;
    } catch (error) {
      if (!(error instanceof MethodError) || error.error !== INVOCATION_FAILED) throw error;
      return false;
    }
  }

  /** A page that has just been opened is about to have its connection. */
  #isCutOff(): boolean {
    const { connected, status, retryCount } = nonreactive(() => this.connection.status());
    return !connected && (status !== "connecting" || retryCount > 0);
  }

  /**
   * What the user has still to do goes out under their own name, over a connection that ends with their session. Whoever
   * signs in here meanwhile has nothing to do with it.
   */
  #finishElsewhere(): void {
    const token = this.token();
    const rest = this.connection.passCallsOn();
    rest.resumeWith(async (callFirst) => {
      try {
        await callFirst("login", [{ resume: token }]);
      } catch (error) {
        if (!(error instanceof MethodError) || isServersFault(error)) throw error;
        // The session has ended elsewhere.
        rest.close();
      }
    });
    rest.call("logout", [], { wait: true }, () => rest.close());
  }

  /** Calls that decide who is signed in hold back the later ones. */
  #call(name: string, params: readonly unknown[]): Promise<unknown> {
    return this.connection.callAsync(name, params, { wait: true });
  }

  async #resume(logIn: (token: string) => Promise<unknown>): Promise<void> {
    const stored = this.#read();
    if (!stored) return this.#forget();
    try {
      this.#accept(await logIn(stored.token));
    } catch (error) {
      if (!(error instanceof MethodError) || isServersFault(error)) throw error;
      // Another tab has signed out, and perhaps in again since: its session is not to end with the old one.
      if (this.#read()?.token !== stored.token) return this.#resume(logIn);
      this.#forget(error.error === LEFT_TO_OWNER ? error.reason : undefined);
      return;
    }
    this.#isLoggingIn.set(false);
    if (!this.#hasResumed) this.#tellLogin("resume");
  }

  #accept(answer: unknown): void {
    if (!isFields(answer) || typeof answer["id"] !== "string" || typeof answer["token"] !== "string")
      throw new Error("The server has answered a sign-in without a user and a token");
    const { id, token, realm } = answer;
    this.#token = token;
    this.#realm = typeof realm === "string" ? realm : undefined;
    this.storage.setItem(SESSION_KEY, stringify({ id, token }));
    this.connection.setUserId(id);
  }

  #tellLogin(type: string, doubtedAt?: string): void {
    this.#hasResumed = true;
    const login = { type, realm: this.#realm, ...(doubtedAt !== undefined && { doubtedAt }) };
    for (const hook of this.#loginHooks) reportErrorsOf(hook, login);
  }

  #forget(reason?: string): void {
    this.#isLoggingIn.set(false);
    if (nonreactive(() => this.connection.userId()) === null) return;
    this.#token = undefined;
    this.#hasResumed = false;
    // A storage without the name counts as one that the browser has emptied, and not as signed out.
    this.browser();
    this.storage.removeItem(SESSION_KEY);
    this.connection.setUserId(null);
    for (const hook of this.#logoutHooks) reportErrorsOf(hook, reason);
  }

  #read(): StoredSession | undefined {
    const text = this.storage.getItem(SESSION_KEY);
    if (text === null) return undefined;
    try {
      const stored = parse(text);
      if (isFields(stored) && typeof stored["id"] === "string" && typeof stored["token"] === "string")
        return { id: stored["id"], token: stored["token"] };
    } catch {
      // Whatever stands there was not written by this class: as good as no session.
    }
    return undefined;
  }
}
