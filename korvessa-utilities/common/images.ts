import { settings } from "korvessa-platform/settings";
import {
  IMAGES_FILESTACK_HOST,
  IMAGES_INTERNAL_THEMES_HOST,
  IMAGES_S3_THEMES_HOST,
  LEGACY_IMAGES_FILESTACK_HOST,
} from "korvessa-utilities/constants/images";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

type Options = Readonly<{
  width?: number | string | undefined;
  height?: number | string | undefined;
  format?: string | undefined;
  fit?: string | undefined;
}>;

/** The image as the file service finds it: its own files by their handle, all others by address. */
function sourceOf(url: string): string {
  if (url.startsWith(IMAGES_INTERNAL_THEMES_HOST))
    return IMAGES_S3_THEMES_HOST + url.slice(IMAGES_INTERNAL_THEMES_HOST.length);
  const isOwn = url.startsWith(IMAGES_FILESTACK_HOST) || url.startsWith(LEGACY_IMAGES_FILESTACK_HOST);
  return isOwn ? url.slice(url.lastIndexOf("/") + 1) : url;
}

/** Images of this app, and those that the page itself holds: no other server can read them. */
const OUT_OF_REACH = /^(?:\/|data:|blob:)/;

/**
 * The address of the image in another size. Without a key for the file service, and for images that the
 * service cannot reach, it is the image as it is.
 */
export function cropImage(
  url?: string | null,
  { width, height, format, fit = "crop" }: Options = {},
): string {
  const address = url || DEFAULT_PROFILE_IMAGE_URL;
  const source = sourceOf(address);
  const key = settings.public["filepickerKey"];
  if (typeof key !== "string" || key === "" || OUT_OF_REACH.test(source)) return address;
  const size = Object.entries({ fit, width, height })
    .filter(([, value]) => value)
    .map(([name, value]) => `${name}:${value}`);
  const output = format ? [`output=format:${format}`] : [];
  return [IMAGES_FILESTACK_HOST + key, `resize=${size.join()}`, ...output, source].join("/");
}

/** The same, with the whole image inside the size. */
export const resizeImage = (url?: string | null, { fit = "max", ...options }: Options = {}): string =>
  cropImage(url, { ...options, fit });
