import { serviceAddress } from "./service-address";
import { selfNamed, table, valuesOf, type ValueOf } from "./table";

export const FILE_TYPES = selfNamed(
  "FILE_UPLOADED",
  "FILE_EXTERNAL",
  "VIDEO_UPLOADED",
  "VIDEO_EXTERNAL",
  "VIDEO_RECORDED",
);
export type FileType = ValueOf<typeof FILE_TYPES>;

export const FILE_ACCESS_TYPES = selfNamed("DOWNLOAD", "WATCH");

/** The kinds of files as an organization's screens group them; the texts also stand in messages. */
export const FILE_ENTITY_TYPES = table({ FILE: "files", VIDEO: "videos" });
export type FileEntityType = ValueOf<typeof FILE_ENTITY_TYPES>;

const ENTITY_TYPE_BY_FILE_TYPE: Readonly<Record<FileType, FileEntityType>> = table({
  FILE_UPLOADED: FILE_ENTITY_TYPES.FILE,
  FILE_EXTERNAL: FILE_ENTITY_TYPES.FILE,
  VIDEO_UPLOADED: FILE_ENTITY_TYPES.VIDEO,
  VIDEO_EXTERNAL: FILE_ENTITY_TYPES.VIDEO,
  VIDEO_RECORDED: FILE_ENTITY_TYPES.VIDEO,
});

export const getEntityTypeFromFileType = ({ type }: { type: FileType }): FileEntityType =>
  ENTITY_TYPE_BY_FILE_TYPE[type];

export const getFileTypesFromEntityType = ({
  fileEntityType,
}: {
  fileEntityType: FileEntityType;
}): FileType[] => valuesOf(FILE_TYPES).filter((type) => ENTITY_TYPE_BY_FILE_TYPE[type] === fileEntityType);

/** How many files of a kind one organization may highlight. */
export const FILE_HIGHLIGHT_LIMIT_BY_ORG: Readonly<Record<FileEntityType, number>> = table({
  files: 4,
  videos: 6,
});

export const FILE_SORT_FIELDS = table({ POSITION: "position", NAME: "name" });

/** How far the file service has come with a video. */
export const FILESTACK_WORKFLOW = table({
  STATUSES: { PENDING: "Pending", STARTED: "Started", FINISHED: "Finished", FAILED: "Failed" },
});

/** How far the file service has come with removing a file. */
export const REMOVED_FILE_STATUS = table({ PENDING: "pending", REMOVED: "removed", FAILED: "failed" });

/** The companions of a recording. */
export const SUPPORTING_FILE_KEYS = table({ AUDIO: "audio", CHAT: "chat", TRANSCRIPT: "transcript" });

/** Up to so many records, a bulk removal is also queued as a job. */
export const SAFE_REMOVAL_BATCH_LIMIT = 1000;

/** The file service's host for previews, without a scheme. */
export const FILESTACK_BASE_URL = serviceAddress("filePreviews", "cdn.filestackcontent.com");
