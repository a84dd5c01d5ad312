/*
 * Turns text from the server into typed messages, so that later code finds each part present and
 * of the expected type. The parsed content is taken as one message or a list, and each message
 * gets its shape from its `msg`. A missing or mistyped part becomes an empty text, list or object
 * instead of an error. The payloads of events, results and error details pass through unchecked.
 */
import { isFields, parse } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";

/** A change to the documents that this client's subscriptions bring. */
export type DataMessage = Readonly<
  | { msg: "added"; collection: string; id: string; fields: Fields }
  | { msg: "changed"; collection: string; id: string; fields: Fields; cleared: readonly string[] }
  | { msg: "removed"; collection: string; id: string }
>;

/** What the server says, with each part in its place. */
export type ServerMessage =
  | DataMessage
  | Readonly<
      | { msg: "connected"; session: string }
      | { msg: "failed"; version: string }
      | { msg: "ping"; id: string | undefined }
      | { msg: "pong"; id: string | undefined }
      | { msg: "ready"; subs: readonly string[] }
      | { msg: "nosub"; id: string; error: MethodError | undefined }
      | { msg: "event"; id: string; event: unknown }
      | { msg: "result"; id: string; error: MethodError | undefined; result: unknown }
      | { msg: "updated"; methods: readonly string[] }
      | { msg: "error"; reason: string }
    >;

/** The messages in a text: one, or a list. Those of a kind that this client does not know are passed over. */
export function readServerMessages(text: string): ServerMessage[] {
  const content = parse(text);
  // An undefined answer becomes an empty list, which flatMap dissolves: a ping, an unknown kind
  // and a ready give two messages, in their order.
  return (Array.isArray(content) ? content : [content]).flatMap((message) => toServerMessage(message) ?? []);
}

function toServerMessage(message: unknown): ServerMessage | undefined {
  if (!isFields(message)) return undefined;
  // These three are read before the kind is known, and kinds without them ignore them. A document
  // message without fields gets an empty object.
  const id = toText(message["id"]);
  const collection = toText(message["collection"]);
  const fields = isFields(message["fields"]) ? message["fields"] : {};
  switch (message["msg"]) {
    case "added":
      return { msg: "added", collection, id, fields };
    case "changed":
      return { msg: "changed", collection, id, fields, cleared: toTexts(message["cleared"]) };
    case "removed":
      return { msg: "removed", collection, id };
    case "connected":
      return { msg: "connected", session: toText(message["session"]) };
    case "failed":
      return { msg: "failed", version: toText(message["version"]) };
    case "ping":
    case "pong":
      // An id that is missing, empty or no text comes out as undefined here, while the other kinds
      // keep the empty text.
      return { msg: message["msg"], id: id === "" ? undefined : id };
    case "ready":
      return { msg: "ready", subs: toTexts(message["subs"]) };
    case "nosub":
      return { msg: "nosub", id, error: toError(message["error"]) };
    case "event":
      return { msg: "event", id, event: message["event"] };
    // An undefined error is the only sign of success, because `result` may itself be undefined.
    case "result":
      return { msg: "result", id, error: toError(message["error"]), result: message["result"] };
    case "updated":
      return { msg: "updated", methods: toTexts(message["methods"]) };
    case "error":
      return { msg: "error", reason: toText(message["reason"]) };
    default:
      return undefined;
  }
}

const toText = (value: unknown): string => (typeof value === "string" ? value : "");

/**
 * Elements that are no texts are dropped and the rest keep their order: ["a", 3, "b"] gives ["a",
 * "b"].
 */
const toTexts = (value: unknown): readonly string[] =>
  Array.isArray(value) ? value.filter((element) => typeof element === "string") : [];

/**
 * Only undefined and null mean that there was no error. A bare text becomes the error's code,
 * without reason or details.
 */
function toError(value: unknown): MethodError | undefined {
  if (value === undefined || value === null) return undefined;
  if (!isFields(value)) return new MethodError(toText(value));
  // A numeric code stays a number, so 404 does not become "404". A code of another type becomes an
  // empty text, and a reason that is no text is left out.
  const { error, reason, details } = value;
  return new MethodError(
    typeof error === "number" ? error : toText(error),
    typeof reason === "string" ? reason : undefined,
    details,
  );
}
