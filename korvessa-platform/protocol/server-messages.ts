import type { Fields } from "korvessa-platform/ejson";
import type { MethodError } from "korvessa-platform/errors";

/** An error as it travels: exactly what the other side may know. */
export type SentError = Readonly<{
  error: string | number;
  reason?: string;
  message: string;
  details?: unknown;
}>;

/** What the server can say. */
export type ServerMessage = Readonly<
  | { msg: "connected"; session: string }
  | { msg: "failed"; version: string }
  | { msg: "ping"; id?: string }
  | { msg: "pong"; id?: string }
  | { msg: "added"; collection: string; id: string; fields: Fields }
  | { msg: "changed"; collection: string; id: string; fields?: Fields; cleared?: readonly string[] }
  | { msg: "removed"; collection: string; id: string }
  | { msg: "ready"; subs: readonly string[] }
  | { msg: "nosub"; id: string; error?: SentError }
  /** An event of a channel that the subscription follows. */
  | { msg: "event"; id: string; event: unknown }
  | { msg: "result"; id: string; error?: SentError; result?: unknown }
  | { msg: "updated"; methods: readonly string[] }
  | { msg: "error"; reason: string; offendingMessage?: unknown }
>;

export function toSentError({ error, reason, message, details }: MethodError): SentError {
  return {
    error,
    message,
    ...(reason === undefined ? {} : { reason }),
    ...(details === undefined ? {} : { details }),
  };
}
