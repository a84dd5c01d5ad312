import { isAdministrator } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forAdministrators } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({
  /** Whose address it is to be; nobody's yet when they are new. */
  userId: { ...Id, optional: true },
  address: String,
}).extend(scopedSchema);

/**
 * Whether an address can be given to a user of the account. It also tells who has one, so only those are answered who
 * could find out by changing it: administrators, and the user themselves where the event lets them.
 */
export const isEmailAvailable = new ValidatedMethod<DocumentOf<typeof argumentSchema>, boolean | null>({
  name: "users/users#isEmailAvailable",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: (call, given) => given["userId"] === call.userId || forAdministrators(call, given),
  mixins: [scoped],
  run({ userId, address }) {
    const { isSimulation, accountId, communityId, personId } = this;
    if (isSimulation || !accountId) return null;
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    if (!community?.isEmailChangeAllowed && !isAdministrator(personId, communityId)) return null;
    const holder = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(address, accountId);
    return !holder || holder._id === userId;
  },
});
