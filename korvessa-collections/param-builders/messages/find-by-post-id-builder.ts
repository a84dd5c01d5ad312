import { schema } from "korvessa-platform/schema/schema";
import { Flag, OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** A message with its direct replies, or with its whole thread; else the messages of a thread, or of none. */
export const findByPostIdBuilder = paramBuilder(
  schema({ messageId: OptionalId, postId: OptionalId, shouldFetchAllLevels: Flag }),
  ({ messageId, postId, shouldFetchAllLevels }) => {
    if (!messageId) return { postId: postId ?? null };
    return always({
      $or: [
        { _id: messageId },
        { parentId: { $in: [null, messageId] }, postId: messageId },
        ...(shouldFetchAllLevels ? [{ postId: postId ?? messageId }] : []),
      ],
    });
  },
);
