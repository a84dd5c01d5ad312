import { collectedRecordOf } from "korvessa-collections/models/record";
import { leadSchema } from "korvessa-schema/models/leads/lead";

/** One person's interest in one organisation, with all that came of it. */
export class Lead extends collectedRecordOf(leadSchema) {}
