import { collectedRecordOf } from "korvessa-collections/models/record";
import pageSchema from "korvessa-schema/models/page";

/** A page, whose content is a tree of widgets. */
export default class Page extends collectedRecordOf(pageSchema) {}
