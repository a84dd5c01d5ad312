import { recordOf } from "korvessa-collections/models/record";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";

/** One person's use of one file. */
export default class FileAccessLog extends recordOf(FileAccessLogSchema) {}
