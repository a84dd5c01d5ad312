/*
 * Looks a lead up within one booth and community, and goes on to the main e-mail address in their
 * profile only if they have sought contact. The rule for the organisation's staff decides who may
 * ask at all.
 */
import { hasSoughtContact } from "korvessa-collections/collections/leads/helpers";
import { scoped } from "korvessa-api/utils/methods";
import { forOrganizationStaff } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({ organizationId: Id, leadId: Id }).extend(scopedSchema);

/** The e-mail address of a lead who has given it to the booth; null for all others. */
export const addressOfLead = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | null>({
  name: "leads#addressOf",
  schema: argumentSchema,
  isRead: true,
  isCleaned: true,
  authorizable: forOrganizationStaff,
  mixins: [scoped],
  run({ organizationId, leadId }) {
    // A simulated run looks nothing up.
    if (this.isSimulation) return null;
    const { communityId } = this;
    // All three fields must match, so the id of another booth's lead finds nothing and ends in
    // null.
    const lead = getCollection(COLLECTIONS_NAMES.LEADS).findOne({ _id: leadId, organizationId, communityId });
    // The chain stops at the first thing lacking, and the last step turns undefined or false into
    // the null that the type promises.
    return (lead && hasSoughtContact(lead) && lead.getProfile()?.primaryEmail()) || null;
  },
});
