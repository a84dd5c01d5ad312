import { isFields, parse } from "korvessa-platform/ejson";
import { setting } from "korvessa-platform/settings";

type Check<Value> = (value: unknown) => value is Value;

const isText: Check<string> = (value) => typeof value === "string";
const isTextOrAbsent: Check<string | undefined> = (value) => value === undefined || isText(value);
const isFlagOrAbsent: Check<boolean | undefined> = (value) =>
  value === undefined || typeof value === "boolean";
const isList: Check<readonly unknown[]> = (value) => Array.isArray(value);
const isListOrAbsent: Check<readonly unknown[] | undefined> = (value) => value === undefined || isList(value);

/** What clients can say, and what each part must be. Parts that are not named here are passed over. */
const KINDS = {
  /** With `lists` the client also reads several messages in one text, as a list. */
  connect: { version: isText, support: isListOrAbsent, lists: isFlagOrAbsent },
  ping: { id: isTextOrAbsent },
  pong: { id: isTextOrAbsent },
  sub: { id: isText, name: isText, params: isListOrAbsent },
  unsub: { id: isText },
  method: {
    id: isText,
    method: isText,
    params: isListOrAbsent,
    randomSeed: isTextOrAbsent,
    key: isTextOrAbsent,
  },
} as const;

type Kinds = typeof KINDS;
type Parts<Checks> = {
  readonly [Name in keyof Checks]: Checks[Name] extends Check<infer Value> ? Value : never;
};

export type ClientMessage = {
  [Kind in keyof Kinds]: Readonly<{ msg: Kind }> & Parts<Kinds[Kind]>;
}[keyof Kinds];
export type ClientMessageOf<Kind extends keyof Kinds> = Extract<ClientMessage, { msg: Kind }>;

/** Names longer than this are nobody's; they would only fill the memory of whoever keeps them. */
const LONGEST_ID = 500;

/** No screen's data lie in so many levels. Whoever copies or writes what lies deeper runs out of room for calls. */
const MOST_LEVELS = 100;

const isDeeper = (value: unknown, levels: number): boolean =>
  typeof value === "object" &&
  value !== null &&
  (levels === 0 || Object.values(value).some((inner) => isDeeper(inner, levels - 1)));

const CHECKS: ReadonlyMap<unknown, Readonly<Record<string, (value: unknown) => boolean>>> = new Map(
  Object.entries(KINDS),
);

/** Tells a client what it sent that cannot be read. */
export class MessageError extends Error {
  override readonly name = "MessageError";

  constructor(
    readonly reason: string,
    readonly offendingMessage?: unknown,
  ) {
    super(reason);
  }
}

function isClientMessage(message: unknown): message is ClientMessage {
  if (!isFields(message)) throw new MessageError("Not an object");
  if (isDeeper(message, MOST_LEVELS)) throw new MessageError("Nested too deeply");
  const checks = CHECKS.get(message["msg"]);
  if (!checks) throw new MessageError("Unknown message", message);
  for (const [name, check] of Object.entries(checks))
    if (!check(message[name])) throw new MessageError(`Wrong "${name}"`, message);
  const { id } = message;
  if (isText(id) && id.length > LONGEST_ID) throw new MessageError('Too long an "id"');
  return true;
}

/**
 * Names and values take much longer to read than texts, and whoever cleans, checks, copies or compares what was sent reads
 * them all once more. No screen sends nearly as many but those of people who look after an event: some send the ids of
 * thousands of people, and none so many names.
 */
const MOST = setting("public.isAdmin") ? { ",": 100_000, '":': 100_000 } : { ",": 20_000, '":': 5000 };

function hasMore(text: string, sign: string, most: number): boolean {
  let count = 0;
  for (let at = text.indexOf(sign); at !== -1 && count <= most; at = text.indexOf(sign, at + 1)) count++;
  return count > most;
}

/** What somebody waits for with a message that cannot be read, where its id stands in front. */
export function findAsked(text: string): Readonly<{ msg: "method" | "sub"; id: string }> | undefined {
  const [, msg, id] = /^\{"msg":"(method|sub)","id":"([^"\\]{1,500})"/.exec(text) ?? [];
  return id === undefined ? undefined : { msg: msg === "sub" ? "sub" : "method", id };
}

/** Reads one message of a client, or throws a `MessageError` that says what is wrong with it. */
export function readClientMessage(text: string): ClientMessage {
  if (Object.entries(MOST).some(([sign, most]) => text.length > most && hasMore(text, sign, most)))
    throw new MessageError("Too many values");
  let message: unknown;
  try {
    message = parse(text);
  } catch (error) {
    // Broken JSON, a forbidden field name, or lists in lists without end.
    throw new MessageError(error instanceof TypeError ? error.message : "Not JSON");
  }
  if (isClientMessage(message)) return message;
  throw new MessageError("Bad request");
}
