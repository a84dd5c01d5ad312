/*
 * Looks a community up by its domain, for callers who need not be logged in, and answers with the
 * scope that the community gives for itself.
 */
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import type { Scope } from "korvessa-utilities/common/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({ domain: { type: String, optional: true } });

/** The scope of the community that answers to a domain; an empty one when there is none. */
export const getScopeByDomain = new ValidatedMethod<DocumentOf<typeof argumentSchema>, Scope>({
  name: "getScopeByDomain",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: { loggedInOnly: false },
  run({ domain }) {
    // The simulation ends here as well, so the lookup is left to the server; a missing or empty
    // domain never reaches it.
    if (!domain || this.isSimulation) return {};
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOneByHost(domain, {
      accountId: 1,
      websiteEnabled: 1,
    });
    return community?.getScope() ?? {};
  },
});
