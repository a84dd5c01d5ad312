/*
 * Records who opened which file, from what context, and how long a video was played. A record
 * without a type counts as a download. Playing time can be sent as an increment in the virtual
 * `_plusPlayedSeconds`, while the total belongs in `playedSeconds`, so a sender need not know the
 * total so far.
 */
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag, id } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { virtual } from "korvessa-schema/utils/custom";
import { FILE_ACCESS_TYPES } from "korvessa-utilities/constants/files";
import { valuesOf } from "korvessa-utilities/constants/table";

/**
 * Shared by the total and its increment, so that both take the same kind of number and both may be
 * missing.
 */
const seconds = { type: Number, optional: true } as const;

/** One download or viewing of a file. */
export const FileAccessLogSchema = schema(
  {
    type: {
      type: String,
      optional: true,
      allowedValues: valuesOf(FILE_ACCESS_TYPES),
      defaultValue: FILE_ACCESS_TYPES.DOWNLOAD,
    },
    endedAt: { type: Date, optional: true },
    playedSeconds: seconds,
    /** Adds to `playedSeconds`. */
    _plusPlayedSeconds: { ...seconds, ...virtual() },
    fileName: { type: String, optional: true },
    isVideo: flag,
    /** Where the file was opened. */
    _context: { type: schema({ organizationId: id, meetingId: id }), optional: true },
    /** The organisations to which the file belongs. */
    organizationIds: { type: Array, optional: true },
    "organizationIds.$": Id,
    isAdmin: flag,
    isOrganizationStaff: flag,
  },
  "owner",
)
  .extend(hasOne("person"))
  .extend(hasOne("file"))
  .extend(communityOwned())
  .extend(timestamps);

export type FileAccessLog = DocumentOf<typeof FileAccessLogSchema>;
