/*
 * A like is a toggle on the caller's own mark for a message, so the same call sets it and takes it
 * back. The wrappers around the step keep visitors out, who get a login error.
 */
import { loginRequired, scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import loggingEnabled from "korvessa-api/utils/methods/logging-enabled";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { markOf, type MessageArgument, messageSchema } from "korvessa-api/api/messages/statuses/methods/mark";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Person and event come from the call and not from the argument, so nobody can like in another's
 * name.
 */
const like = step((call, { messageId }) =>
  collectionHere(COLLECTIONS_NAMES.MESSAGES_STATUSES).toggleLiked(markOf(call, messageId)),
);

/** The caller likes a message, or no longer. */
const toggleLiked = new ValidatedMethod<MessageArgument, void>({
  name: "messages/statuses#toggleLiked",
  schema: messageSchema,
  isCleaned: true,
  isToggle: true,
  authorizable: forMembers,
  mixins: [like, scoped, loggingEnabled, loginRequired()],
});

export default toggleLiked;
