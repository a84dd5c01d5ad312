import { AsyncLocalStorage } from "node:async_hooks";
import { createCipheriv, createDecipheriv, createHash, randomBytes } from "node:crypto";
import { setTimeout as wait } from "node:timers/promises";
import { StoreAwayError, type Table } from "korvessa-platform/collection/table";
import { atomic, commonTime, currentTables, noteSurely } from "korvessa-platform/collection/tables";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { parse, stringify } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { AWAY, isServersFault, toCallerError } from "korvessa-platform/methods/caller-error";
import { currentStore } from "korvessa-platform/store/current";
import type { ChangesListener, DocumentStore } from "korvessa-platform/store/document-store";
import { othersTurn } from "korvessa-platform/turns";

/** What makes two calls the same one. */
export type RepeatableCall = Readonly<{
  name: string;
  userId: string | null;
  key: string;
  /** It can begin before it is known whether it is a repeat. */
  isPrompt: boolean;
  /** Lets the client's next calls go on while this one waits for another process. */
  unblock(): void;
}>;

/** What a caller gets when the call has ended in its middle, and cannot begin again: something of it is stored. */
export const CALL_INTERRUPTED = "call-interrupted";

const SECOND = 1000;
const HOUR = 60 * 60 * SECOND;
const KEPT_FOR = 7 * 24 * HOUR;

/** Nobody stays away for long whom nobody knows; and of all visitors together only so many calls are kept. */
const VISITORS_KEPT_FOR = HOUR;
const MOST_OF_VISITORS = 50_000;

/** In characters. Whoever causes a refusal says what is in it: none needs to be long to be understood. */
const LONGEST_REFUSAL = 2000;

/** In characters. A longer answer to a visitor is read anew, not kept. */
const LONGEST_FOR_VISITORS = 2000;

/** A process that carries out a call says so again before this time is over; else it counts as gone. */
const HELD_FOR = 5 * SECOND;
const HOLD_AGAIN_AFTER = SECOND;
const LOOK_AGAIN_AFTER = 100;

/** For so long somebody waits for a store that is away as their call ends. */
const PATIENCE = 2 * SECOND;

const FORGET_EVERY = 60 * SECOND;
const FORGOTTEN_AT_ONCE = 100;

type Outcome = Readonly<{ result: unknown } | { error: MethodError }>;

/** Calls that this process is carrying out, with their outcome to come. */
const underWay = new Map<string, Promise<Outcome>>();

let holding: NodeJS.Timeout | undefined;

let forgottenAt = 0;

const INDEXES = { value: [["at"], ["visitorAt"]] } as const;

const CALLS = "methods.calls";
const openTable = (): Table => currentTables().open(CALLS, INDEXES);

const INTERRUPTED: Outcome = {
  error: new MethodError(
    CALL_INTERRUPTED,
    "Something went wrong during this call. What it had done by then may remain; it was not begun again.",
  ),
};

/** A call that is being carried out: as it is stored until it has an answer, and the life of the database it began in. */
type Begun = { readonly record: Document; isWaiting: boolean; life?: string | undefined };

const begun = new AsyncLocalStorage<Begun>();

/**
 * With what a waiting method writes is noted that it has written: so it shows, whatever has ended a connection or the
 * database, whether a repeat would do something twice.
 */
const noteWrites: ChangesListener = (changes) => {
  const call = begun.getStore();
  if (!call?.isWaiting || changes.every(({ collection }) => collection === CALLS)) return;
  const { _id, ...record } = call.record;
  const table = openTable();
  if (findCall(table, _id)?.["hasWritten"]) return;
  table.update({ _id }, { $set: { hasWritten: true }, $setOnInsert: record }, { upsert: true });
};

const noting = new WeakSet<DocumentStore>();

function noteWritesIn(store: DocumentStore): void {
  if (noting.has(store)) return;
  noting.add(store);
  store.completeWith(noteWrites);
}

/**
 * Carries out a call the first time and gives its answer each further time, for a week. The answer is stored
 * in one transaction with what a synchronous method writes. A method that waits is marked as begun with its
 * first writes; a repeat waits for its end, and when the process did not live to see it, the repeat is told
 * so instead of doing half of the work twice.
 */
export async function answerOnce(call: RepeatableCall, run: () => unknown, where: string): Promise<unknown> {
  const identity = stringify([call.userId, call.name, call.key]);
  const id = digest("call", identity).toString("hex");
  const key = new AnswerKey(digest("answer", identity));
  forgetOldCalls();
  const isVisitors = call.userId === null;
  // Without a reason to wait the call is carried out at once: what comes later in the task, `turns` could not hold back.
  let outcome = underWay.has(id) ? await underWay.get(id) : undefined;
  const kind = { isVisitors, isPrompt: call.isPrompt };
  outcome ??= begin(id, key, run, where, kind) ?? (await underWay.get(id));
  if (!outcome) {
    call.unblock();
    outcome = await follow(id, key);
  }
  if ("error" in outcome) throw outcome.error;
  return outcome.result;
}

/** Answers the outcome when it is there; nothing when the call is under way, here or in another process. */
function begin(
  id: string,
  key: AnswerKey,
  run: () => unknown,
  where: string,
  { isVisitors, isPrompt }: Readonly<{ isVisitors: boolean; isPrompt: boolean }>,
): Outcome | undefined {
  const table = openTable();
  noteWritesIn(currentStore());
  const at = new Date();
  const record = { _id: id, at, ...(isVisitors && { visitorAt: at }) };
  const call: Begun = { record, isWaiting: false };
  const carryOut = (): Outcome | undefined => {
    // Not every call of a visitor is stored, by which a repeat would show in the end.
    const isNew = isPrompt && !isVisitors && currentTables().supposeNone?.(table.name, id);
    const known = isNew ? undefined : findCall(table, id);
    if (known) return readOutcome(known, key);
    const outcome = attempt(run);
    call.isWaiting = isUnderWay(outcome);
    if (isUnderWay(outcome)) {
      // Nobody waits for a method whose beginning was taken back.
      outcome.result.catch(() => {});
      call.life = currentTables().life;
      table.insert({ ...record, heldUntil: holdUntil() });
      return outcome;
    }
    const text = writeOutcome(outcome);
    if (!isVisitors || text.length <= LONGEST_FOR_VISITORS)
      table.insert({ ...record, answer: key.encrypt(text) });
    return outcome;
  };
  const outcome = begun.run(call, () => atomic(carryOut, { mayRepeat: true }));
  if (!outcome || !isUnderWay(outcome)) return outcome;
  underWay.set(id, finish(call, key, outcome.result, where));
  holding ??= setInterval(holdAll, HOLD_AGAIN_AFTER);
  return undefined;
}

const isUnderWay = (outcome: Outcome): outcome is Readonly<{ result: Promise<unknown> }> =>
  "result" in outcome && outcome.result instanceof Promise;

/**
 * Keeps the call marked as under way until the method has ended, then stores the outcome. After a fault of the server's there
 * is none: a repeat is carried out, unless something was written.
 */
async function finish(
  call: Begun,
  key: AnswerKey,
  result: Promise<unknown>,
  where: string,
): Promise<Outcome> {
  const table = openTable();
  const { _id, at } = call.record;
  // Its time tells it apart from a repeat that is carried out.
  const own = { _id, at };
  const outcome = await result.then(
    (value): Outcome => ({ result: value }),
    (error: unknown): Outcome => ({ error: toCallerError(error, where) }),
  );
  call.isWaiting = false;
  const isFault = "error" in outcome && isServersFault(outcome.error);
  const note = (): Outcome => {
    const [stored] = table.find({ selector: own });
    // What the method had written first may be lost, also when the rest is stored.
    const isWhole = currentTables().life === call.life;
    if (!isFault && isWhole) return storeOutcome(table, own, key, outcome);
    if (stored?.["hasWritten"]) return storeOutcome(table, own, key, INTERRUPTED);
    table.remove(own);
    return isFault ? outcome : { error: AWAY };
  };
  const letGo = (): void => {
    underWay.delete(_id);
    if (underWay.size > 0) return;
    clearInterval(holding);
    holding = undefined;
  };
  try {
    // However slow the disk is, or busy this process: only a store that is away ends somebody's patience.
    const noted = await noteSurely(note, AbortSignal.timeout(PATIENCE));
    letGo();
    return noted;
  } catch (error) {
    noteSurely(note)
      .catch((failure: unknown) => console.error(`The outcome of ${where} could not be stored:`, failure))
      .finally(letGo);
    // Until it is back nobody knows what has become of the call: a repeat will.
    return error instanceof StoreAwayError ? { error: AWAY } : outcome;
  }
}

/** All together: a hall that signs up at the same moment waits for a minute, and one by one they would take all the time. */
function holdAll(): void {
  const selector = { _id: { $in: [...underWay.keys()] }, answer: null };
  const $set = { heldUntil: holdUntil() };
  try {
    atomic(() => openTable().update(selector, { $set }, { multi: true }), { mayRepeat: true });
  } catch (error) {
    // Nobody else can read either that they are not held any more.
    if (!(error instanceof StoreAwayError)) console.error("Calls could not be held:", error);
  }
}

/** Waits for a call that another process carries out, or was carrying out when it ended. */
async function follow(id: string, key: AnswerKey): Promise<Outcome> {
  const table = openTable();
  for (let isLate = false; ;) {
    const call = findCall(table, id);
    const outcome = call && readOutcome(call, key);
    if (outcome) return outcome;
    const heldUntil = call?.["heldUntil"];
    const isHeld = heldUntil instanceof Date && heldUntil.getTime() >= commonTime();
    if (!isHeld && isLate) return INTERRUPTED;
    // The database may have been silent for both: whoever still works at the call says so a moment later.
    isLate = !isHeld;
    await wait(isHeld ? LOOK_AGAIN_AFTER : 2 * HOLD_AGAIN_AFTER);
  }
}

function attempt(run: () => unknown): Outcome {
  try {
    return { result: run() };
  } catch (error) {
    // Only a refusal is an answer. Anything else says nothing of the call: it takes back what was written, and a repeat is
    // carried out.
    if (!(error instanceof MethodError) || isServersFault(error)) throw error;
    return { error };
  }
}

const holdUntil = (): Date => new Date(commonTime() + HELD_FOR);

const findCall = (table: Table, id: string): Document | undefined =>
  table.find({ selector: { _id: id }, limit: 1 })[0];

/** A refusal repeats what it refuses: of a large one the code and the beginning of its reason remain. */
function writeRefusal({ error, reason, details }: MethodError): string {
  const text = stringify({ error, reason, details });
  if (text.length <= LONGEST_REFUSAL) return text;
  return stringify({ error, reason: reason?.slice(0, LONGEST_REFUSAL / 2) });
}

const writeOutcome = (outcome: Outcome): string =>
  "error" in outcome ? writeRefusal(outcome.error) : stringify({ result: outcome.result });

function storeOutcome(table: Table, own: Selector, key: AnswerKey, outcome: Outcome): Outcome {
  const text = writeOutcome(outcome);
  const isTooLong =
    text.length > LONGEST_FOR_VISITORS && table.remove({ ...own, visitorAt: { $ne: null } }) > 0;
  if (!isTooLong) table.update(own, { $set: { answer: key.encrypt(text) }, $unset: { heldUntil: 1 } });
  return outcome;
}

function readOutcome(call: Document, key: AnswerKey): Outcome | undefined {
  if (typeof call["answer"] !== "string") return undefined;
  const stored = parse(key.decrypt(call["answer"]));
  if (typeof stored !== "object" || stored === null) throw new Error("A stored answer cannot be read");
  if (!("error" in stored)) return { result: "result" in stored ? stored.result : undefined };
  const { error } = stored;
  const reason = "reason" in stored && typeof stored.reason === "string" ? stored.reason : undefined;
  const details = "details" in stored ? stored.details : undefined;
  return { error: new MethodError(typeof error === "number" ? error : String(error), reason, details) };
}

function forgetOldCalls(): void {
  const now = Date.now();
  if (now - forgottenAt < FORGET_EVERY) return;
  forgottenAt = now;
  forgetAll().catch((error: unknown) => console.error("Old calls could not be forgotten:", error));
}

async function forgetAll(): Promise<void> {
  const now = Date.now();
  await forget("at", now - KEPT_FOR);
  await forget("visitorAt", now - VISITORS_KEPT_FOR);
  const ofVisitors = openTable().count({ selector: { visitorAt: { $gt: new Date(0) } } });
  await forget("visitorAt", now, ofVisitors - MOST_OF_VISITORS);
}

/** Removes calls, the oldest first, however many there are, without keeping others waiting. */
async function forget(field: "at" | "visitorAt", before: number, most = Infinity): Promise<void> {
  const table = openTable();
  const selector = { [field]: { $lt: new Date(before) } };
  for (let left = most; left > 0; left -= FORGOTTEN_AT_ONCE) {
    const limit = Math.min(left, FORGOTTEN_AT_ONCE);
    const old = table.find({ selector, sort: { [field]: 1 }, limit, fields: { _id: 1 } });
    if (old.length > 0) table.remove({ _id: { $in: old.map(({ _id }) => _id) } });
    if (old.length < FORGOTTEN_AT_ONCE) return;
    await othersTurn();
  }
}

const digest = (use: string, text: string): Buffer => createHash("sha256").update(use).update(text).digest();

const IV_LENGTH = 12;
const TAG_LENGTH = 16;

/** Initialisation vectors for many calls: they are drawn together, since each draw takes longer than encrypting. */
let vectors = Buffer.alloc(0);

function newVector(): Buffer {
  if (vectors.length === 0) vectors = randomBytes(500 * IV_LENGTH);
  const vector = vectors.subarray(0, IV_LENGTH);
  vectors = vectors.subarray(IV_LENGTH);
  return vector;
}

/**
 * Answers may hold login tokens and other secrets. They are stored encrypted with a key made of the call's
 * own, which is nowhere stored: only who repeats the call can read its answer.
 */
class AnswerKey {
  constructor(readonly key: Buffer) {}

  encrypt(text: string): string {
    const vector = newVector();
    const cipher = createCipheriv("aes-256-gcm", this.key, vector);
    const encrypted = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
    return Buffer.concat([vector, cipher.getAuthTag(), encrypted]).toString("base64");
  }

  decrypt(stored: string): string {
    const bytes = Buffer.from(stored, "base64");
    const textStart = IV_LENGTH + TAG_LENGTH;
    const decipher = createDecipheriv("aes-256-gcm", this.key, bytes.subarray(0, IV_LENGTH));
    decipher.setAuthTag(bytes.subarray(IV_LENGTH, textStart));
    return Buffer.concat([decipher.update(bytes.subarray(textStart)), decipher.final()]).toString("utf8");
  }
}
