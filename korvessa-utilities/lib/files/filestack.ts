import { type Fields, isFields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

/** A picture as the file service keeps it: what the service says of it, and its type. */
export type StoredImage = Fields & Readonly<{ url: string; filename: string; mimetype: string }>;

/** What the service says of contents that it does not know. */
const GENERIC_TYPES: readonly string[] = ["application/octet-stream", "binary/octet-stream"];

const PATIENCE = 30_000;

async function mimetypeOf(type: string, filename: string): Promise<string> {
  if (!GENERIC_TYPES.includes(type)) return type;
  const { default: mime } = await import("korvessa-vendor/mime");
  return mime.getType(filename) ?? type;
}

/** Has the file service keep a copy of a picture from an address. Answers null when it cannot. Server only. */
export async function storeImageOnFilestack({ url }: Readonly<{ url: string }>): Promise<StoredImage | null> {
  if (!isServer) throw new Error("storeImageOnFilestack should not be used from the client");
  const key = textOf(settings.public, "filepickerKey") ?? "";
  const store = serviceAddress("fileStore", "https://www.filestackapi.com/api/store");
  try {
    const response = await fetch(`${store}/S3?key=${encodeURIComponent(key)}`, {
      method: "POST",
      body: new URLSearchParams({ url }),
      signal: AbortSignal.timeout(PATIENCE),
    });
    const stored: unknown = await response.json();
    const [address, name, type] = ["url", "filename", "type"].map((member) => textOf(stored, member));
    if (!isFields(stored) || !address || !name || !type) {
      _console.error(`Error in the return of store url ${url}`, stored);
      return null;
    }
    const filename = decodeURIComponent(name);
    return { ...stored, url: address, filename, mimetype: await mimetypeOf(type, filename) };
  } catch (error) {
    _console.error(`Error trying to store on filestack ${url}`, error);
    return null;
  }
}
