import type { Selector } from "korvessa-platform/documents/types";
import { schema } from "korvessa-platform/schema/schema";
import { Flag, OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * Among private messages those that the person wrote or received, and replies, which name no recipients. This is how
 * a person's messages are found again in the browser; who may read a message, `readable-by` decides.
 */
function isOwn(personId: string | undefined): Selector {
  const ofPerson = (field: string) =>
    personId ? [{ [field]: null }, { [field]: personId }] : [{ [field]: null }];
  return { $or: [...ofPerson("authorId"), ...ofPerson("recipientsIds")] };
}

export default paramBuilder(
  schema({ personId: OptionalId, messageId: OptionalId, isPrivate: Flag }),
  ({ personId, messageId, isPrivate }) => ({
    ...(messageId && { _id: messageId }),
    ...(isPrivate && always(isOwn(personId))),
  }),
);
