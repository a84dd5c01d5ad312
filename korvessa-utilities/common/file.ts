import { isFilepickerUrl } from "korvessa-utilities/common/offline";
import { UPLOADS_PATH } from "korvessa-utilities/lib/files/upload-path";
import {
  FILE_SORT_FIELDS,
  FILE_TYPES,
  FILESTACK_BASE_URL,
  type FileType,
} from "korvessa-utilities/constants/files";
import { table } from "korvessa-utilities/constants/table";

/** A stored file, as far as these helpers read it. */
export type FileRecord = Readonly<{
  url?: string | undefined;
  name?: string | undefined;
  filename?: string | undefined;
  size?: number | undefined;
  mimetype?: string | undefined;
  type?: FileType | undefined;
  position?: number | undefined;
  isHighlighted?: boolean | undefined;
}>;

/** How many bytes a text in Base64 stands for. */
export const getSizeFromBase64 = (text: string): number =>
  3 * Math.ceil(text.length / 4) - (/=*$/.exec(text.slice(-4))?.[0].length ?? 0);

export const isVideo = (mimetype: string | undefined): boolean => mimetype?.startsWith("video/") ?? false;

const EMBEDDABLE_TYPES: readonly (FileType | undefined)[] = [
  FILE_TYPES.FILE_EXTERNAL,
  FILE_TYPES.FILE_UPLOADED,
];

/** Whether the file service can show the file as a document. */
export const isEmbeddable = ({ mimetype = "", type }: FileRecord): boolean =>
  EMBEDDABLE_TYPES.includes(type) && /^(?:application\/(?!binary)|image\/|text\/)/.test(mimetype);

/** Files lie elsewhere too, where nobody does anything to them: among the site's own, or linked ones. */
const isOnFileService = (url: string): boolean => url.includes("filestack") || isFilepickerUrl(url);

/** What browsers show by themselves and what runs nothing. */
const isShownByBrowsers = (mimetype = ""): boolean =>
  /^(?:application\/pdf|text\/plain|image\/(?!svg).+)$/.test(mimetype);

/** The name under which the file service keeps a file: the last part of its address. */
const handleOf = (url: string): string => url.slice(url.lastIndexOf("/") + 1);

/** The file service does to a file what stands before its handle. */
function withTask(url: string, task: string): string {
  const handle = handleOf(url);
  return url.replace(handle, () => `${task}/${handle}`);
}

/** The address at which a file can be saved. The file service offers it under its name, and so does this server. */
export const convertFilestackUrlToDownloadLink = ({ url = "", filename = "" }: FileRecord): string =>
  isOnFileService(url) || url.includes(`${UPLOADS_PATH}/`)
    ? withTask(url, `content=t:attachment,f:"${encodeURIComponent(filename)}"`)
    : url;

export const getFileDownloadLink = convertFilestackUrlToDownloadLink;

const ICONS: readonly string[] = ["image/vnd.microsoft.icon", "image/x-icon"];

/** The address of an image of the file's first page; empty when the file service cannot draw one. */
export function convertFilestackUrlToPreviewLink({ mimetype, url }: FileRecord): string {
  if (!mimetype || !url) return "";
  if (!url.includes("filestack")) return url;
  if (!/application\/|text\/|image\//i.test(mimetype)) return "";
  return ICONS.includes(mimetype) ? url : withTask(url, "output=format:png,page:1");
}

/** The address of a viewer for a document: the file service's, or the browser's own. */
export function convertFilestackUrlToEmbeddableLink(file: FileRecord): string {
  if (!file.url || !isEmbeddable(file)) return "";
  if (isOnFileService(file.url)) return withTask(file.url, "preview");
  return isShownByBrowsers(file.mimetype) ? file.url : "";
}

/** One slide show of all documents that the file service has among the files. */
export function convertFilestackFilesToSlideLink(files: readonly FileRecord[] = []): string {
  const handles = files
    .filter(isEmbeddable)
    .flatMap(({ url = "" }) => (isOnFileService(url) ? [handleOf(url)] : []));
  return handles.length > 0 ? `//${FILESTACK_BASE_URL}/slide=engine:mupdf/[${handles.join(",")}]` : "";
}

/** A size to read: "1.50 KB". */
export function getPrettyFileSize(bytes: number | null | undefined): string {
  if (!bytes) return "Unknown";
  if (bytes < 1024) return `${bytes} B`;
  let exponent = 0;
  let value = bytes;
  for (; value >= 1024; exponent++) value /= 1024;
  const whole = Math.round(value);
  const digits = whole < 10 ? 2 : whole < 100 ? 1 : 0;
  return `${value.toFixed(digits)} ${"KMGTPEZY".charAt(exponent - 1)}B`;
}

const nameOf = ({ name, filename, size }: FileRecord): string => name || filename || String(size ?? "");

/** Sorts the list itself. */
export const sortFilesByName = <File extends FileRecord>(files: File[] = []): File[] =>
  files.sort((one, other) => nameOf(one).localeCompare(nameOf(other), "en", { sensitivity: "base" }));

export const sortFilesByPosition = <File extends FileRecord>(files: readonly File[] = []): File[] =>
  files.toSorted((one, other) => (one.position ?? 0) - (other.position ?? 0));

export const fileSorters = table({
  [FILE_SORT_FIELDS.POSITION]: sortFilesByPosition,
  [FILE_SORT_FIELDS.NAME]: sortFilesByName,
});

export const filterHighlightedFiles = <File extends FileRecord>(files: readonly File[] = []): File[] =>
  files.filter(({ isHighlighted }) => isHighlighted);
