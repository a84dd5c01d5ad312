import { collectedRecordOf } from "korvessa-collections/models/record";
import profileSchema from "korvessa-schema/models/people/profile";

/** A person as he takes part in one community. */
export default class Profile extends collectedRecordOf(profileSchema) {}
