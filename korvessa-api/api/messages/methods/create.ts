import { requireFewPeople } from "korvessa-api/utils/access/few-people";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { personAttached } from "korvessa-api/utils/methods/person-attached";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { isFields } from "korvessa-platform/ejson";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import methodCreate from "korvessa-schema/types/helpers/method-create";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { pick } from "korvessa-vendor/lodash";

/** What a member says about their message. All else follows from where they write it. */
const WRITTEN = ["subject", "body", "forumId", "parentId", "isPrivate", "recipientsIds", "authorId"] as const;

const argumentSchema = methodCreate();

/** While there is a connection the message shows when the server has it, in its place among the others. */
const store = step((call, { doc }) => {
  if (call.isSimulation && isOnline({ callerName: "messages.create" })) return false;
  const { communityId } = participant(call);
  requireFewPeople(call, memberOf(doc, "recipientsIds"));
  const message = { ...(isFields(doc) && pick(doc, WRITTEN)), communityId };
  return collectionHere(COLLECTIONS_NAMES.MESSAGES).appendOrInsert(message);
});

/** Stores what the caller has written, in their own name. Answers the message's id. */
const create = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | false>({
  name: "messages/messages#create",
  isPrompt: true,
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [store, personAttached("authorId"), scoped],
});

export default create;
