import { type Fields, isFields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

/** A picture as the file service keeps it: what the service says of it, and its type. */
export type StoredImage = Fields & Readonly<{ url: string; filename: string; mimetype: string }>;

/** A picture, by one of: its address, its bytes as they are read, its Base64 text. */
export type GivenImage = Readonly<{
  url?: string | undefined;
  readStream?: AsyncIterable<Uint8Array> | undefined;
  base64String?: string | undefined;
  /** Of the Base64 text, as in "png". */
  imageType?: string;
  mimetype?: string | null;
  /** For how many milliseconds the service may work on it. */
  patience?: number;
}>;

/** What the service says of contents that it does not know. */
const GENERIC_TYPES: readonly string[] = ["application/octet-stream", "binary/octet-stream"];

const USUAL_PATIENCE = 30_000;

async function mimetypeOf(type: string, filename: string): Promise<string> {
  if (!GENERIC_TYPES.includes(type)) return type;
  const { default: mime } = await import("korvessa-vendor/mime");
  return mime.getType(filename) ?? type;
}

async function readAll(stream: AsyncIterable<Uint8Array>): Promise<Blob> {
  const parts: BlobPart[] = [];
  for await (const part of stream) parts.push(new Uint8Array(part));
  return new Blob(parts);
}

function queryFor({ base64String, imageType = "jpeg", mimetype }: GivenImage): string {
  const query = new URLSearchParams({ key: textOf(settings.public, "filepickerKey") ?? "" });
  if (base64String) query.append("base64decode", "true");
  if (base64String) query.append("mimetype", `image/${imageType}`);
  if (mimetype) query.append("mimetype", mimetype);
  return query.toString();
}

/** The service decodes a Base64 text itself, so it gets the text. */
async function contentOf({ url, readStream, base64String }: GivenImage): Promise<BodyInit> {
  if (base64String) return base64String;
  if (readStream) return readAll(readStream);
  return new URLSearchParams({ url: url ?? "" });
}

/** For the log, which gets no token that the address may carry. */
const describe = ({ url, readStream }: GivenImage): string =>
  url?.split("?")[0] ?? (readStream ? "a stream" : "a Base64 text");

/** Without a file service there are only the pictures that this server has been sent itself. */
async function findOwnPicture(image: GivenImage): Promise<StoredImage | null> {
  const { findUpload } = await import("korvessa-utilities/lib/files/own-files");
  const upload = findUpload(image.url);
  if (!upload) _console.warn(`Without a file service nobody keeps ${describe(image)}`);
  return upload ? { ...upload } : null;
}

/** Has the file service keep a picture. Answers null when it cannot. Server only. */
export async function storeImageOnFilestack(image: GivenImage): Promise<StoredImage | null> {
  if (!isServer) throw new Error("storeImageOnFilestack should not be used from the client");
  if (!textOf(settings.public, "filepickerKey")) return findOwnPicture(image);
  const store = serviceAddress("fileStore", "https://www.filestackapi.com/api/store");
  try {
    const response = await fetch(`${store}/S3?${queryFor(image)}`, {
      method: "POST",
      body: await contentOf(image),
      signal: AbortSignal.timeout(image.patience ?? USUAL_PATIENCE),
    });
    const stored: unknown = await response.json();
    const [address, name, type] = ["url", "filename", "type"].map((member) => textOf(stored, member));
    if (!isFields(stored) || !address || !name || !type) {
      _console.error(`Error in the return of store url ${describe(image)}`, stored);
      return null;
    }
    const filename = decodeURIComponent(name);
    return { ...stored, url: address, filename, mimetype: await mimetypeOf(type, filename) };
  } catch (error) {
    _console.error(`Error trying to store on filestack ${describe(image)}`, error);
    return null;
  }
}
