import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { currentCaller } from "korvessa-platform/methods/invocation";
import type { Connection } from "korvessa-platform/methods/invocation";
import { Rotation } from "korvessa-platform/rotation";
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

/** Connections whose last password was wrong. */
const guessing = new WeakSet<Connection>();

/** Behind one address, who guesses comes last, and who signs in where they have been before comes first. */
const rankOf = (connection: Connection, isKnown: boolean): number =>
  isKnown ? 0 : guessing.has(connection) ? 2 : 1;

function waitAt(address: string, rank: number): Promise<void> {
  if (waiting.countBefore(address, rank) >= LONGEST_QUEUE)
    throw new MethodError(
      "too-many-requests",
      "Too many people are signing in. Please try again in a minute.",
    );
  return new Promise((resolve) => waiting.add(address, resolve, rank));
}

/**
 * Now the oldest of an address, now the newest: where somebody has filled the line before, whoever comes still has their turn
 * at once.
 */
function letNextBegin(): void {
  const begin = waiting.take(Math.random() < 0.5);
  if (begin) begin();
  else running--;
}

async function inTurn<Result>(address: string, work: () => Promise<Result>, rank = 0): Promise<Result> {
  if (running >= hashesAtOnce()) await waitAt(address, rank);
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
async function oneByOne<Result>(work: () => Promise<Result>, isKnown: boolean): Promise<Result> {
  const connection = currentCaller()?.connection;
  if (!connection) return inTurn("", work);
  const before = latest.get(connection);
  const own = Promise.resolve(before).then(() =>
    inTurn(connection.clientAddress, work, rankOf(connection, isKnown)),
  );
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

/** With a connection, it alone waits for the answer: when it has closed, nothing is computed any more. */
export type SigningIn = Readonly<{ connection?: Connection | null | undefined; isKnown?: boolean }>;

const derive = (
  digest: string,
  salt: Buffer,
  cost: typeof COST,
  { connection, isKnown = false }: SigningIn = {},
): Promise<Uint8Array> =>
  oneByOne(async () => {
    if (connection && hasClosed(connection))
      throw new MethodError("connection-closed", "Nobody waits for the answer any more");
    return scryptAside({
      password: digest,
      salt,
      length: LENGTH,
      options: { ...cost, maxmem: 256 * cost.N * cost.r },
    });
  }, isKnown);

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
  return write(COST, salt, await derive(toDigest(password), salt, COST));
}

/** Stands for the hash of whoever has none, so that the answer takes as long as for everybody. */
const nobodys = (): StoredPassword => write(COST, Buffer.alloc(16), Buffer.alloc(LENGTH));

/** Whether this is the stored password. Without a stored one the answer is no, after the same time. */
export async function isPassword(
  password: GivenPassword,
  stored: StoredPassword | undefined,
  signingIn?: SigningIn,
): Promise<boolean> {
  const [algorithm, N, r, p, salt = "", hash = ""] = (stored ?? nobodys()).hash.split("$");
  if (algorithm !== "scrypt") throw new Error(`Unknown kind of password hash "${algorithm}"`);
  const expected = Buffer.from(hash, "base64");
  const cost = { N: Number(N), r: Number(r), p: Number(p) };
  const actual = await derive(toDigest(password), Buffer.from(salt, "base64"), cost, signingIn);
  const isRight = nodeCrypto.timingSafeEqual(actual, expected) && stored !== undefined;
  const connection = currentCaller()?.connection;
  if (connection) guessing[isRight ? "delete" : "add"](connection);
  return isRight;
}
