import { collectedRecordOf } from "korvessa-collections/models/record";
import fileDocumentSchema from "korvessa-schema/models/file";

/** A handout, a document or a video. */
export default class File extends collectedRecordOf(fileDocumentSchema) {}
