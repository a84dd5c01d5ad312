import { isUnread, StatusError } from "korvessa-importer/server/adapters/common/patience";
import { request, type OutgoingRequest } from "korvessa-importer/server/adapters/common/request";
import { withoutSent } from "korvessa-importer/server/adapters/common/without-sent";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { logImporter } from "korvessa-utilities/common/logs/importer";
import { encode } from "korvessa-vendor/html-entities";
import { attempt, camelCase, get, mapKeys } from "korvessa-vendor/lodash";

export type FetchOptions = OutgoingRequest &
  Readonly<{
    /** For the log: which call it is, and for whom. */
    callId?: string;
    communityId?: string;
    /** The system tells its errors in the body, with any status or with these: the caller looks for them there. */
    readsErrors?: boolean | readonly number[];
    /** The address holds a key in its path, which the log then leaves out. */
    hasSecretPath?: boolean;
  }>;

const EXCERPT = 300;
/** So much of an answer is looked through for what was sent. */
const READ = 10_000;

/** How an answer begins that is not what was asked for, as whoever runs the import may see it. */
export function excerptOf(text: string, options?: FetchOptions): string {
  const read = text.slice(0, READ);
  return (options ? withoutSent(read, options) : read).slice(0, EXCERPT);
}

/** What an outside system answers, as text. An answer with an error status fails, with what the system says of it. */
export async function fetchData(options: FetchOptions, method = "GET"): Promise<string> {
  const { callId, communityId, readsErrors = false, hasSecretPath = false } = options;
  const start = performance.now();
  const { status, statusText, bytes } = await request(options, method);
  const { host, pathname } = new URL(options.url);
  logImporter(`${method} ${host}${hasSecretPath ? "" : pathname}: ${status}`, {
    ...(callId && { callId }),
    ...(communityId && { communityId }),
    bytes: bytes.length,
    milliseconds: Math.round(performance.now() - start),
  });
  const text = new TextDecoder().decode(bytes);
  const isRead = typeof readsErrors === "boolean" ? readsErrors : readsErrors.includes(status);
  if (status < 400 || (isRead && !isUnread(status))) return text;
  const title = `Received status ${status} - ${statusText}`;
  const said = excerptOf(stripHtml(text.slice(0, READ)).replace(/\s+/g, " ").trim(), options);
  throw new StatusError(status, title, [title, said].filter(Boolean).join(": "));
}

/** To what answers belong. */
const requests = new WeakMap<object, FetchOptions>();

/** The same for systems that answer in JSON. */
export async function fetchJson(options: FetchOptions, method?: string): Promise<unknown> {
  const text = await fetchData(options, method);
  const answer: unknown = attempt(JSON.parse, text);
  if (answer instanceof Error)
    throw new ImporterError("Unreadable Answer", `This is no JSON: ${excerptOf(text, options)}`);
  if (typeof answer === "object" && answer !== null) requests.set(answer, options);
  return answer;
}

/** One element arrives as itself, several as a list, none as nothing: here they are always a list. */
export function ensureArray<Value>(value: readonly Value[] | Value | null | undefined): Value[];
export function ensureArray(value: unknown): unknown[] {
  if (Array.isArray(value)) return value;
  return value === null || value === undefined ? [] : [value];
}

/** The records under a dotted path of an answer, however many they are. */
export const recordsAt = (answer: unknown, path: string): Fields[] =>
  ensureArray<unknown>(get(answer, path)).filter(isFields);

/** The records of a page of a list. An answer without the list, be it empty, is something else, such as an error. */
export function listedAt(page: unknown, path: string): Fields[] {
  if (get(page, path) !== undefined) return recordsAt(page, path);
  const excerpt = excerptOf(JSON.stringify(page) ?? "", requests.get(Object(page)));
  throw new ImporterError("Unreadable Answer", `There is no list "${path}" in this: ${excerpt}`);
}

export const sleep = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => void setTimeout(resolve, milliseconds));

/** The same values under names in camel case; what is inside of them stays as it is. */
export const camelCaseKeys = (object: Readonly<Fields>): Fields =>
  mapKeys(object, (_value, name) => camelCase(name));

const MARKUP = /<\/?[a-z][^>]*>|&(?:[a-z]+|#x?[\da-f]+);/i;
const BLOCKS = /<(?:p|div|h[1-6]|ul|ol|table|blockquote)\b/i;

/** A description as a paragraph of rich text. Some systems send plain text, others HTML, which may have its own. */
export function wrapDataFeedParagraph(text: string | null | undefined): string {
  const trimmed = text?.trim() ?? "";
  if (trimmed === "" || BLOCKS.test(trimmed)) return trimmed;
  return `<p>${MARKUP.test(trimmed) ? trimmed : encode(trimmed).replace(/\r?\n/g, "<br>")}</p>`;
}
