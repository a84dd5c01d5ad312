import { type ParamBuilder, always } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves out the beginnings of chats: nobody wrote them, and what follows them is read in the chat. */
export const excludeEmptyRootsBuilder: ParamBuilder = () =>
  always({ $or: [{ isRoot: { $ne: true } }, { authorId: { $ne: null } }] });
