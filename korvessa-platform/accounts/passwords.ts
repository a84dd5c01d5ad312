import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { currentCaller } from "korvessa-platform/methods/invocation";
import type { Connection } from "korvessa-platform/methods/invocation";
import { Rotation } from "korvessa-platform/rotation";
import { othersTurn } from "korvessa-platform/turns";
import type * as HashingProcesses from "korvessa-platform/accounts/hashing-processes";
import { nodeCrypto } from "korvessa-vendor/crypto/node-crypto";
import { absentOnClient } from "korvessa-vendor/server-only";

const { hashesAtOnce, scryptAside }: typeof HashingProcesses =
  KORVESSA_SIDE === "server"
    ? await import("korvessa-platform/accounts/hashing-processes")
    : absentOnClient();

/** A password as a client may send it: as typed, or already digested so that no log on the way shows it. */
export type GivenPassword = string | Readonly<{ digest: string; algorithm: "sha-256" }>;

/** What a user document keeps: the hash with all that is needed to compute it again. */
export type StoredPassword = Readonly<{ hash: string }>;

/** 32 MB and about a quarter of a second for each guess. Stored hashes keep the cost they were made with. */
const COST = { N: 2 ** 15, r: 8, p: 3 };
const LENGTH = 32;

/** So many may wait before somebody behind one network address: a conference hall has only one. */
const LONGEST_QUEUE = 10_000;

const LONGEST_PASSWORD = 1000;

export function isGivenPassword(value: unknown): value is GivenPassword {
  if (typeof value === "string") return value !== "" && value.length <= LONGEST_PASSWORD;
  return (
    isFields(value) &&
    value["algorithm"] === "sha-256" &&
    typeof value["digest"] === "string" &&
    /^[0-9a-f]{64}$/i.test(value["digest"])
  );
}

/** Both forms of a password lead to the same hash. */
const toDigest = (password: GivenPassword): string =>
  typeof password === "string"
    ? nodeCrypto.createHash("sha256").update(password, "utf8").digest("hex")
    : password.digest.toLowerCase();

let running = 0;

/** Who waits for their hash. */
const waiting = new Rotation<() => void>();

function waitIn(line: string): Promise<void> {
  if (waiting.count(line) >= LONGEST_QUEUE)
    throw new MethodError(
      "too-many-requests",
      "Too many people are signing in. Please try again in a minute.",
    );
  return new Promise((resolve) => waiting.add(line, resolve));
}

/**
 * Now the oldest of a line, now the newest: where somebody has filled the line before, whoever comes still has their turn at
 * once.
 */
function letNextBegin(): void {
  const begin = waiting.take(Math.random() < 0.5);
  if (begin) begin();
  else running--;
}

async function inTurn<Result>(line: string, work: () => Promise<Result>): Promise<Result> {
  if (running >= hashesAtOnce()) await waitIn(line);
  else running++;
  try {
    return await work();
  } finally {
    letNextBegin();
  }
}

/** The last hash that a connection has asked for. */
const latest = new WeakMap<Connection, Promise<unknown>>();

/** A connection has one hash computed at a time: however many it asks for, it takes one place among the others. */
async function oneByOne<Result>(work: () => Promise<Result>, kind = ""): Promise<Result> {
  const connection = currentCaller()?.connection;
  if (!connection) return inTurn("", work);
  const before = latest.get(connection);
  const own = Promise.resolve(before).then(() => inTurn(`${connection.clientAddress} ${kind}`, work));
  // Whoever asked hears of a failure; the next one only waits for the end.
  latest.set(
    connection,
    own.catch(() => {}),
  );
  return own;
}

function hasClosed(connection: Connection): boolean {
  let isClosed = false;
  // One that has closed before calls back at once.
  connection.onClose(() => (isClosed = true));
  return isClosed;
}

type SigningIn = Readonly<{
  /** It alone waits for the answer: when it has closed, nothing is computed any more. */
  connection?: Connection | null | undefined;
  /** What the password is asked for and where, also for a name that nobody has. */
  account: string;
  /** The browser has signed in to the account before. */
  isKnown: boolean;
}>;

/** Who signs in on a phone and a computer at once. */
const USUAL_AT_ONCE = 2;

/** How many wait for an answer about an account. */
const asking = new Map<string, number>();

/**
 * Behind one address three lines take turns, so that nobody can fill them all: who signs in where they have been before,
 * who does so elsewhere, and who asks about one account again and again at once. However many come together, the server
 * does nothing for any of them before their turn.
 */
export async function askInTurn<Result>(
  work: () => Promise<Result>,
  { connection, account, isKnown }: SigningIn,
): Promise<Result> {
  const kind = isKnown ? "known" : "";
  // A stranger's guesses do not count for its owner's browser.
  const key = `${account} ${kind}`;
  const others = asking.get(key) ?? 0;
  asking.set(key, others + 1);
  const workForSomebody = async (): Promise<Result> => {
    if (connection && hasClosed(connection))
      throw new MethodError("connection-closed", "Nobody waits for the answer any more");
    await othersTurn();
    return work();
  };
  try {
    return await oneByOne(workForSomebody, others < USUAL_AT_ONCE ? kind : "again");
  } finally {
    const left = (asking.get(key) ?? 0) - 1;
    if (left > 0) asking.set(key, left);
    else asking.delete(key);
  }
}

const derive = (digest: string, salt: Buffer, cost: typeof COST): Promise<Uint8Array> =>
  scryptAside({
    password: digest,
    salt,
    length: LENGTH,
    options: { ...cost, maxmem: 256 * cost.N * cost.r },
  });

const write = (cost: typeof COST, salt: Buffer, hash: Uint8Array): StoredPassword => ({
  hash: [
    "scrypt",
    cost.N,
    cost.r,
    cost.p,
    salt.toString("base64"),
    Buffer.from(hash).toString("base64"),
  ].join("$"),
});

/** The form in which a password is stored. Takes a while, but not of the main thread. */
export async function hashPassword(password: GivenPassword): Promise<StoredPassword> {
  if (!isGivenPassword(password)) throw new MethodError("invalid-password", "This cannot be a password");
  const salt = nodeCrypto.randomBytes(16);
  return write(COST, salt, await oneByOne(() => derive(toDigest(password), salt, COST)));
}

/** Stands for the hash of whoever has none, so that the answer takes as long as for everybody. */
const nobodys = (): StoredPassword => write(COST, Buffer.alloc(16), Buffer.alloc(LENGTH));

/** Whether this is the stored password. Without a stored one the answer is no, after the same time. */
export async function isPassword(
  password: GivenPassword,
  stored: StoredPassword | undefined,
): Promise<boolean> {
  const [algorithm, N, r, p, salt = "", hash = ""] = (stored ?? nobodys()).hash.split("$");
  if (algorithm !== "scrypt") throw new Error(`Unknown kind of password hash "${algorithm}"`);
  const expected = Buffer.from(hash, "base64");
  const cost = { N: Number(N), r: Number(r), p: Number(p) };
  const actual = await derive(toDigest(password), Buffer.from(salt, "base64"), cost);
  return nodeCrypto.timingSafeEqual(actual, expected) && stored !== undefined;
}
