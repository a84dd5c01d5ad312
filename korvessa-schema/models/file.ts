import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { environment } from "korvessa-schema/types/environment";
import { fileSchema } from "korvessa-schema/types/file";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag, text } from "korvessa-schema/types/optional";
import orderable from "korvessa-schema/types/orderable";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { sameFields } from "korvessa-schema/utils/same-fields";
import {
  FILE_TYPES,
  FILESTACK_WORKFLOW,
  REMOVED_FILE_STATUS,
  SUPPORTING_FILE_KEYS,
} from "korvessa-utilities/constants/files";
import { valuesOf } from "korvessa-utilities/constants/table";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** How the file service gets on concerns those who look after it. */
const service = { optional: true, readers: "administrators" } as const;

/** What came with a recording, such as its transcript. */
export const supportingFilesSchema = schema(
  sameFields(valuesOf(SUPPORTING_FILE_KEYS), { type: fileSchema, optional: true }),
);

/** A scheduled stream that plays a video as if it happened now. */
const livestream = schema({
  id: { type: String, readers: "administrators" },
  scheduleId: { type: String, readers: "administrators" },
  url: { type: String, regEx: RegEx.Url },
  previewScheduleId: { ...text, readers: "administrators" },
});

/** A run of the file service that prepares a video. */
const workflow = schema({
  workflowId: String,
  jobId: String,
  status: { type: String, allowedValues: valuesOf(FILESTACK_WORKFLOW.STATUSES) },
  error: text,
  /** Where the prepared video lies. */
  url: text,
  nextCheck: { type: Date, optional: true },
  retries: { type: Number, optional: true },
});

/** A document or video of a meeting or an organisation. */
const fileDocumentSchema = schema(
  {
    type: {
      type: String,
      optional: true,
      allowedValues: valuesOf(FILE_TYPES),
      defaultValue: FILE_TYPES.FILE_UPLOADED,
    },
    name: text,
    keywords: { type: Array, optional: true },
    "keywords.$": String,
    /** The video plays by itself, for all at once, when its meeting starts. */
    isLivestreamEnabled: flag,
    supportingFiles: { type: supportingFilesSchema, optional: true },
    isHighlighted: flag,
    isDownloadEnabled: { ...flag, defaultValue: true },
    removeStatus: { ...service, type: String, allowedValues: valuesOf(REMOVED_FILE_STATUS) },
    _meetingId: text,
    _organizationId: text,
    livestream: { type: livestream, optional: true },
    workflows: { ...service, type: Array },
    "workflows.$": workflow,
    /** In milliseconds. */
    duration: { type: Number, optional: true },
    autoplayError: { ...text, readers: "administrators" },
  },
  "everyone",
)
  .extend(hasMany("roles", { optional: true }))
  .extend(hasOne("person", { optional: true }))
  .extend(fileSchema)
  .extend(removable)
  .extend(environment)
  .extend(communityOwned())
  .extend(timestamps)
  .extend(orderable);

export type File = DocumentOf<typeof fileDocumentSchema>;

export default fileDocumentSchema;
