import { collectedRecordOf } from "korvessa-collections/models/record";
import communitySchema from "korvessa-schema/models/communities/community";

/** An event: whom it belongs to, when it is, how it is set up. */
export default class Community extends collectedRecordOf(communitySchema) {}
