import { URL, VERSION } from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-constants";
import { ensureArray, fetchData } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { xmlToJson } from "korvessa-importer/server/adapters/common/xml";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { encode } from "korvessa-vendor/html-entities";

export type Access = Readonly<{ apiKey: string; saPasscode: string }>;

export type Call = Readonly<{
  callId: "001" | "002";
  method: string;
  /** The method's own elements, by their names. */
  elements: Readonly<Record<string, string>>;
  /** The service takes changes of profiles without the XML declaration. */
  isUndeclared?: boolean;
}>;

export const DECLARATION = '<?xml version="1.0" encoding="utf-8"?>';

const writeElements = (elements: Readonly<Record<string, string>>): string =>
  Object.entries(elements)
    .map(([name, text]) => `<${name}>${encode(text)}</${name}>`)
    .join("");

/** A call as it is posted, but for the declaration. */
export function writeCall({ apiKey, saPasscode }: Access, { callId, method, elements }: Call): string {
  const head = writeElements({ Version: VERSION, ApiKey: apiKey, CallID: callId, SaPasscode: saPasscode });
  return `<YourMembership>${head}<Call Method="${encode(method)}">${writeElements(elements)}</Call></YourMembership>`;
}

/** The elements of that name inside another: none, one or several. */
export const elementsOf = (owner: unknown, name: string): unknown[] =>
  ensureArray<unknown>(memberOf(owner, name));

/** The text of the first element of that name; null when there is none. */
export const elementText = (owner: unknown, name: string): string | null =>
  textOf(elementsOf(owner, name)[0], "_text") ?? null;

const SUCCESSES = ["0", "406"];

/** Fails unless the service says that the call has succeeded. */
export function checkForError(answer: unknown): void {
  const code = elementText(memberOf(answer, "YourMembership_Response"), "ErrCode");
  if (code === null || !SUCCESSES.includes(code))
    throw new ImporterError(`Received error code ${code} back from the Session.Create api end point.`);
}

/** What a method has answered. */
export function readAnswer(text: string, method: string): unknown {
  const answer = xmlToJson(text);
  checkForError(answer);
  return memberOf(memberOf(answer, "YourMembership_Response"), method);
}

/** Posts a call. An answer that cannot be read, or tells of an error, fails with these words before the reason. */
export async function callMethod(
  access: Access,
  call: Call,
  failure: string,
  httpMethod = "POST",
): Promise<unknown> {
  const text = await fetchData(
    {
      url: URL(),
      headers: { "Content-Type": "application/x-www-form-urlencoded", Accept: "application/json" },
      body: (call.isUndeclared ? "" : DECLARATION) + writeCall(access, call),
      callId: call.method,
    },
    httpMethod,
  );
  try {
    return readAnswer(text, call.method);
  } catch (error) {
    const cause = error instanceof Error ? error : new Error(String(error));
    throw new ImporterError(`${failure} ${JSON.stringify({ message: cause.message })}`, undefined, cause);
  }
}
