import { collectedRecordOf } from "korvessa-collections/models/record";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";

/** A company as it takes part in one community. */
export default class OrganizationProfile extends collectedRecordOf(organizationProfileSchema) {}
