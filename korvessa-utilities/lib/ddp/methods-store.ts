import { isFields, parse } from "korvessa-platform/ejson";
import { loadAfterStart } from "korvessa-utilities/common/app-ready";

/**
 * A call that was made while the client counted as offline. It is kept under the key that the server knows it
 * by, so it is carried out once, however often it arrives.
 */
export type StoredCall = Readonly<{
  methodName: string;
  /** The argument as extended JSON. */
  terms: string;
  /** The name of the session that it is about. When the server refuses the call, the device may no longer have it. */
  sessionName?: string | undefined;
  /** Milliseconds since 1970. */
  methodDate: number;
  /** Whose call it is. On a shared phone the next user does not make it. */
  userId: string | null;
  /** Since when the server has had a fault of its own with it, in milliseconds since 1970. */
  failingSince?: number | undefined;
  /** For how long it was asked again since, in milliseconds: a device that is switched off asks nobody. */
  failingFor?: number | undefined;
  /** A limit has turned it away, or what it rests on: it waits for its time, and nothing waits for it. */
  isTurnedAway?: boolean | undefined;
  /** Its user knows nothing of it, as of a statistic. */
  isUnnoticed?: boolean | undefined;
  /** The server does not carry it out. It stays until its user has read why. */
  refusal?: Refusal | undefined;
}>;

export type Refusal = Readonly<{
  error?: string | undefined;
  reason?: string | undefined;
  /** Whom the call was about, where only the server knows that. */
  personFullName?: string | undefined;
}>;

/** A call that the server cannot carry out keeps those behind it waiting for so long. */
const HOLDS_UP_FOR = 30_000;

/** Whether what its user does later has to wait for the call. */
export const holdsUp = ({ refusal, isTurnedAway, failingFor = 0 }: StoredCall): boolean =>
  !refusal && !isTurnedAway && failingFor < HOLDS_UP_FOR;

export const isAboutLead = (methodName: string): boolean => methodName.startsWith("leads#");

/**
 * Whether a call reads badges for a booth or at a door, or says something of a lead. A hall has thousands of them, and
 * nothing else that their user does rests on them.
 */
export const isOfBadges = (methodName: string, terms: unknown): boolean =>
  isAboutLead(methodName) ||
  (methodName === "scanner#scan" &&
    isFields(terms) &&
    Boolean(terms["staffOrganizationId"] || terms["meetingIdToCheckIn"] || terms["communityIdToCheckIn"]));

/** The name of the line in which a call keeps its order: its user's badges have one, and all else that they do another. */
export const lineOf = (userId: string | null, methodName: string, terms: unknown): string =>
  `${userId ?? ""}${isOfBadges(methodName, terms) ? "/badges" : ""}`;

/** Where offline calls are kept on the device until they are answered. */
export interface MethodsStore {
  /** Ends when all entries were visited, or fails with the visit that does. */
  iterate(visit: (call: StoredCall, key: string) => Promise<void> | void): Promise<unknown>;
  /** Fails when the device has no room for the call. */
  setItem(key: string, call: StoredCall): Promise<unknown>;
  removeItem(key: string): Promise<unknown>;
  /** The keys of what holds up the next call of a line, whichever page has kept it. They are known at once. */
  waiting(line: string): readonly string[];
}

declare global {
  /** Set where the community works offline, as soon as a page knows that; absent where nothing can be kept. */
  var methodsStore: MethodsStore | undefined;
}

/** Texts that all pages of the site see at once, under names that begin alike. */
class SharedTexts {
  constructor(readonly prefix: string) {}

  /** Answers false where the browser has no room for it, or forbids it. */
  set(key: string, text: string): boolean {
    // Without room the text before would stay, and be taken for this one.
    this.remove(key);
    try {
      localStorage.setItem(this.prefix + key, text);
      return true;
    } catch {
      return false;
    }
  }

  remove(key: string): void {
    try {
      localStorage.removeItem(this.prefix + key);
    } catch {
      // Then there is none.
    }
  }

  all(): Map<string, string> {
    const found = new Map<string, string>();
    try {
      for (const place of Object.keys(localStorage))
        if (place.startsWith(this.prefix))
          found.set(place.slice(this.prefix.length), localStorage.getItem(place) ?? "");
    } catch {
      // A browser that forbids it has none.
    }
    return found;
  }
}

/** By their names. The library opens none a second time beside one that has failed to open. */
const databases = new Map<string, LocalForage>();

/** The queue of one community in the browser's database. */
export function openMethodsStore(communityId: string): MethodsStore {
  const name = `offline-${communityId}`;
  const open = async () => {
    const { default: localforage } = await import("korvessa-vendor/localforage");
    // Where its database fails to open once, the library would take another place, in which no later page looks.
    const driver = typeof indexedDB === "undefined" ? localforage.LOCALSTORAGE : localforage.INDEXEDDB;
    const known = databases.get(name);
    const opened = known ?? localforage.createInstance({ name, storeName: "methods", driver });
    databases.set(name, opened);
    // What has failed begins anew.
    await known?.ready().catch(() => known.setDriver(driver));
    await opened.ready();
    return opened;
  };
  let opening: ReturnType<typeof open> | undefined;
  const database = (): ReturnType<typeof open> => {
    opening ??= open().catch((error: unknown) => {
      // Without a connection there may be no script for it, and a browser may fail once. Later there is.
      opening = undefined;
      throw error;
    });
    return opening;
  };
  // The first page seldom has a call to keep; whoever loses the connection later has no time to fetch the script.
  loadAfterStart(database);
  // A page may end before the database has what it was given, or the database has no room: until then the call lies here.
  const onTheWay = new SharedTexts(`${name}/on-the-way/`);
  /** In which line others wait for a call. */
  const heldUp = new SharedTexts(`${name}/held-up/`);
  const hold = (key: string, call: StoredCall): void =>
    holdsUp(call)
      ? void heldUp.set(key, lineOf(call.userId, call.methodName, parse(call.terms)))
      : heldUp.remove(key);
  const moveToDatabase = async (key: string, call: StoredCall): Promise<void> => {
    await (await database()).setItem(key, call);
    onTheWay.remove(key);
  };
  return {
    async iterate(visit) {
      const held = heldUp.all();
      const found = new Map<string, StoredCall>();
      const newer = [...onTheWay.all()].map(([key, text]): [string, StoredCall] => [key, JSON.parse(text)]);
      // A page that loses its connection at once has no script for it yet: there is only what is on the way.
      const stored = await database().catch(() => undefined);
      await stored?.iterate<StoredCall, void>((call, key) => void found.set(key, call));
      for (const [key, call] of newer) {
        found.set(key, call);
        // Meanwhile it may have been answered. Without room it stays where it is.
        if (onTheWay.all().has(key)) await moveToDatabase(key, call).catch(() => {});
      }
      if (stored) for (const key of held.keys()) if (!found.has(key)) heldUp.remove(key);
      for (const [key, call] of found) if (!held.has(key)) hold(key, call);
      for (const [key, call] of found) await visit(call, key);
    },
    async setItem(key, call) {
      hold(key, call);
      const isNoted = onTheWay.set(key, JSON.stringify(call));
      try {
        await moveToDatabase(key, call);
      } catch (error) {
        if (isNoted) return;
        heldUp.remove(key);
        throw error;
      }
    },
    async removeItem(key) {
      onTheWay.remove(key);
      heldUp.remove(key);
      // Without a database it was only on the way.
      const stored = await database().catch(() => undefined);
      await stored?.removeItem(key);
    },
    waiting: (line) => [...heldUp.all()].filter(([, held]) => held === line).map(([key]) => key),
  };
}
