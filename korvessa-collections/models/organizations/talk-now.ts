import { collectedRecordOf } from "korvessa-collections/models/record";
import { organizationTalkNowSchema } from "korvessa-schema/models/organizations/talk-now";

/** A call to the staff of a booth. */
export default class OrganizationTalkNow extends collectedRecordOf(organizationTalkNowSchema) {}
