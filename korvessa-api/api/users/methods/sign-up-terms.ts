/*
 * Tells a visitor who need not be logged in whether signing up takes an access code, by reducing
 * the event's stored code to a boolean.
 */
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Terms = Readonly<{ isAccessCodeRequired: boolean }>;

/** What the event asks of those who sign up. The code itself is for nobody's eyes. */
export const signUpTerms = new ValidatedMethod<object, Terms | null>({
  name: "users.signUpTerms",
  schema: scopedSchema,
  isCleaned: true,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run() {
    if (this.isSimulation) return null;
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(this.communityId);
    // Trimming makes a code of spaces alone count as none. An event that is not found answers
    // false too, not an error.
    return { isAccessCodeRequired: Boolean(community?.signUpAccessCode?.trim()) };
  },
});
