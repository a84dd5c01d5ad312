import { collectedRecordOf } from "korvessa-collections/models/record";
import organizationSchema from "korvessa-schema/models/organizations/organization";

/** A company, in whatever communities it takes part. */
export default class Organization extends collectedRecordOf(organizationSchema) {}
