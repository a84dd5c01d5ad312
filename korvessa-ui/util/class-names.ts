/*
 * Turns files, dates and texts into CSS class names. A file's own `type` is looked at before its
 * MIME type, which is then compared with the rows of one ordered table. Dates have a fixed
 * pattern, and a value that is neither text nor date adds nothing to a prefix.
 */
import moment from "korvessa-utilities/common/dates";
import type { MomentInput } from "korvessa-utilities/common/dates";
import { FILE_TYPES } from "korvessa-utilities/constants/files";

const NO_ICON = "fal fa-file";

/** The first row that begins the type names the icon. */
const ICONS: readonly (readonly [icon: string, ...typesBegin: string[]])[] = [
  ["fal fa-file-image", "image/"],
  ["fal fa-file-video", "video/"],
  ["fal fa-music", "audio/"],
  ["fal fa-file-pdf", "application/pdf"],
  ["fal fa-file-csv", "text/csv"],
  ["fal fa-file-alt", "text/"],
  [
    "fal fa-file-word",
    "application/msword",
    "application/vnd.openxmlformats-officedocument.wordprocessingml.document",
    "application/vnd.openxmlformats-officedocument.wordprocessingml.template",
    "application/vnd.ms-word.document.macroEnabled.12",
    "application/vnd.ms-word.template.macroEnabled.12",
  ],
  [
    "fal fa-file-excel",
    "application/vnd.ms-excel",
    "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet",
    "application/vnd.openxmlformats-officedocument.spreadsheetml.template",
  ],
  [
    "fal fa-file-powerpoint",
    "application/vnd.ms-powerpoint",
    "application/vnd.openxmlformats-officedocument.presentationml.presentation",
    "application/vnd.openxmlformats-officedocument.presentationml.template",
    "application/vnd.openxmlformats-officedocument.presentationml.slideshow",
  ],
];

/**
 * Rows are tried from the top, so "text/csv" has to stand above "text/": below it, a CSV file
 * would get the plain text icon. Beginnings also cover longer names:
 * "application/vnd.ms-excel.sheet.macroEnabled.12" finds the Excel row. A missing type matches no
 * row and gets `NO_ICON`.
 */
export const getIconClassNameForMimeType = (type?: string | null): string =>
  ICONS.find(([, ...beginnings]) => beginnings.some((beginning) => type?.startsWith(beginning)))?.[0] ??
  NO_ICON;

type FileOfAType = Readonly<{ mimetype?: string | null | undefined; type?: string | null | undefined }>;

export function getIconClassNameForFile({ mimetype, type }: FileOfAType): string {
  // The two external kinds are decided first, so a MIME type that comes with them has no say.
  if (type === FILE_TYPES.VIDEO_EXTERNAL) return "fal fa-file-video";
  if (type === FILE_TYPES.FILE_EXTERNAL) return "fal fa-paperclip";
  return getIconClassNameForMimeType(mimetype);
}

/** "03-07-14-05" for the 7th of March, 14:05. */
export const getClassNameForDateTime = (date: MomentInput): string => moment(date).format("MM-DD-HH-mm");

/**
 * `undefined` is dropped by the `filter(Boolean)` of `getClassNameForValue`: the number 3 with the
 * prefix "at" gives just "at".
 */
const toClassName = (value: unknown): string | undefined => {
  if (typeof value === "string") return value;
  return value instanceof Date || moment.isMoment(value) ? getClassNameForDateTime(value) : undefined;
};

/** The prefix with the text or the date; any other value leaves the prefix alone. */
export const getClassNameForValue = (value: unknown, prefix?: string): string =>
  [prefix, toClassName(value)].filter(Boolean).join("-");
