/*
 * The methods for reading, liking and typing share this argument and this key: a mark joins the
 * caller's participation with a message id, and an id that is not text becomes undefined.
 */
import { participant } from "korvessa-api/utils/methods/participant";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";

/** What somebody does with one message. */
export const messageSchema = schema({ messageId: Id }).extend(scopedSchema);

export type MessageArgument = DocumentOf<typeof messageSchema>;

/** Whose mark on which message. */
export const markOf = (call: MethodInvocation, messageId: unknown) => ({
  ...participant(call),
  messageId: typeof messageId === "string" ? messageId : undefined,
});
