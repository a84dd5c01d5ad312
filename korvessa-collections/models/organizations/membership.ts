import { collectedRecordOf } from "korvessa-collections/models/record";
import { organizationMembershipSchema } from "korvessa-schema/models/organizations/membership";

/** One person at the booth of one company. */
export default class OrganizationMembership extends collectedRecordOf(organizationMembershipSchema) {}
