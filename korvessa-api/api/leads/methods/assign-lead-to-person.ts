/*
 * Puts a lead into the care of one member of the booth's staff. Two people are checked separately:
 * the method's rule judges the caller, the body judges the person who is to get the lead. Then the
 * lead is read and handed to `assignLead` within one atomic step.
 */
import { assignLead } from "korvessa-api/api/leads/assign";
import { isStaffOf } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forOrganizationStaff } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

/**
 * The lead is given by their person's id, not by the id of the lead document, so the organisation
 * and the community are needed to find it.
 */
const argumentSchema = schema({
  organizationId: Id,
  leadPersonId: Id,
  /** A person of the organisation's staff. */
  assignTo: Id,
}).extend(scopedSchema);

/** Says who of an organisation's staff looks after a lead. */
export const assignLeadToPerson = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "leads#assignLeadToPerson",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forOrganizationStaff,
  mixins: [scoped],
  run({ organizationId, leadPersonId, assignTo }) {
    if (this.isSimulation) return;
    const { communityId } = participant(this);
    // `assignTo` comes from the client and the rule above says nothing about it, so a person from
    // outside the staff is turned away here, before any lead is read.
    if (!isStaffOf(organizationId, assignTo, communityId))
      throw new MethodError(NOT_ALLOWED_ERROR, "Only the organization's staff looks after its leads.");
    const leads = getCollection(COLLECTIONS_NAMES.LEADS);
    atomic(() => {
      const lead = leads.findOne({ organizationId, personId: leadPersonId, communityId });
      // Unlike a registered contact, an assignment creates no lead for a person who is not one
      // yet.
      if (!lead) throw new MethodError(NOT_FOUND_ERROR, "This person is no lead of the organization.");
      assignLead(lead, assignTo);
    });
  },
});
