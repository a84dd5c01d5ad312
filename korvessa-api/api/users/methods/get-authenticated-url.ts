/*
 * Builds a link that signs the caller in to the community of the call, by passing on both ids and
 * an optional destination.
 */
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { createAuthenticatedUrl } from "korvessa-utilities/lib/accounts/authenticated-url";

const argumentSchema = schema({ dest: { type: String, optional: true } }).extend(scopedSchema);

/** A link to a page of another community that signs the caller in there. */
export const getAuthenticatedUrl = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | null>({
  name: "users.getAuthenticatedUrl",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  isRead: true,
  run({ dest }) {
    const { isSimulation, userId, communityId } = this;
    if (isSimulation) return null;
    // Being logged in does not guarantee a community, so a call without one ends here.
    if (!userId || !communityId) throw new MethodError(NOT_ALLOWED_ERROR, "Must be logged in.");
    // Without a `dest` the key is left out altogether, not passed on as undefined.
    return createAuthenticatedUrl({ communityId, userId, ...(dest && { dest }) });
  },
});
