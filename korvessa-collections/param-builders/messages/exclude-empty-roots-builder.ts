import { type ParamBuilder, always } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves out the beginnings of chats, which nobody wrote, as long as nobody has answered. */
export const excludeEmptyRootsBuilder: ParamBuilder = () =>
  always({ $or: [{ isRoot: { $ne: true } }, { authorId: { $ne: null } }, { messagesCount: { $gt: 0 } }] });
