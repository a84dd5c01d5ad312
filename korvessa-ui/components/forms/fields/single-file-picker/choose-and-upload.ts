import { fitPicture } from "korvessa-ui/components/forms/fields/single-file-picker/fit-picture";
import type { PictureLimits } from "korvessa-ui/components/forms/fields/single-file-picker/fit-picture";
import { showFailed, showProgress } from "korvessa-ui/notifications/notices";
import { uploadFile } from "korvessa-utilities/lib/files/upload";
import type { Upload } from "korvessa-utilities/lib/files/upload";
import { LARGEST_UPLOAD } from "korvessa-utilities/lib/files/upload-path";

type Limits = PictureLimits &
  Readonly<{
    /** File types such as "image/png" or "image/*", or endings such as ".pdf"; any file without them. */
    accept?: string | readonly string[];
    maxFiles: number;
    /** In bytes. */
    maxSize: number;
  }>;

type Request = Limits &
  Readonly<{
    onSuccess?: ((file: Upload) => void) | undefined;
    onError?: ((error: unknown) => void) | undefined;
    onProgress?: ((part: number) => void) | undefined;
  }>;

/** Browsers have another name for it. */
const SAME = new Map([["image/x-icon", "image/vnd.microsoft.icon"]]);

const listOf = (accept: Limits["accept"] = []): string[] =>
  [accept].flat().flatMap((types) => types.split(",").map((type) => type.trim().toLowerCase()));

const isOfType = ({ name, type }: File, accepted: string): boolean => {
  if (accepted.startsWith(".")) return name.toLowerCase().endsWith(accepted);
  if (accepted.endsWith("/*")) return type.startsWith(accepted.slice(0, -1));
  return type === accepted || SAME.get(type) === accepted;
};

/** As people know them: "image/jpeg" is "JPEG", "image/*" is any image. */
const NAMES = new Map([
  ["image/vnd.microsoft.icon", "ICO"],
  ["image/svg+xml", "SVG"],
]);

function nameOfType(accepted: string): string {
  const [kind = "", format = ""] = accepted.split("/");
  if (format === "*") return `any ${kind}`;
  return NAMES.get(accepted) ?? (format || kind.replace(".", "")).toUpperCase();
}

const inMegabytes = (bytes: number): string => `${Math.round((bytes / 1_048_576) * 10) / 10} MB`;

/** Why a file is not taken, in words for the member. */
function refusalOf(file: File, { accept }: Limits): string | undefined {
  const accepted = listOf(accept);
  if (accepted.length > 0 && !accepted.some((type) => isOfType(file, type)))
    return `${file.name} is not of a kind that can be used here. These are: ${accepted.map(nameOfType).join(", ")}.`;
  return file.size === 0 ? `${file.name} is empty.` : undefined;
}

function requireSize({ name, size }: File, { maxSize }: Limits): void {
  const most = Math.min(maxSize, LARGEST_UPLOAD);
  if (size > most)
    throw new Error(`${name} has ${inMegabytes(size)}. At most ${inMegabytes(most)} can be uploaded.`);
}

const isForPictures = ({ accept }: Limits): boolean => {
  const accepted = listOf(accept);
  return accepted.length > 0 && accepted.every((type) => type.startsWith("image/"));
};

/** Sends a file as it is prepared, and shows how far it is: the form around waits for it. */
export async function uploadInView(
  file: File,
  prepare: (file: File) => Promise<File>,
  onProgress?: (part: number) => void,
): Promise<Upload> {
  const key = `upload ${file.name}`;
  const tell = (part: number): void => {
    showProgress(key, `Uploading ${file.name}: ${Math.floor(part * 100)} %`);
    onProgress?.(part);
  };
  tell(0);
  try {
    return await uploadFile(await prepare(file), tell);
  } finally {
    showProgress(key, undefined);
  }
}

async function uploadAll(files: readonly File[], { onSuccess, onError, onProgress, ...limits }: Request) {
  const fail = (error: unknown): void => {
    showFailed(error instanceof Error ? error.message : String(error));
    onError?.(error);
  };
  const prepare = async (file: File): Promise<File> => {
    // Phones make photos of 12 MB and more, which are small once they fit.
    const fitting = isForPictures(limits) ? await fitPicture(file, limits) : file;
    requireSize(fitting, limits);
    return fitting;
  };
  if (files.length > limits.maxFiles)
    return fail(
      new Error(`Please choose at most ${limits.maxFiles === 1 ? "one file" : `${limits.maxFiles} files`}.`),
    );
  for (const file of files) {
    const refusal = refusalOf(file, limits);
    if (refusal) {
      fail(new Error(refusal));
      continue;
    }
    try {
      // One after the other: they share the member's connection.
      const upload = await uploadInView(file, prepare, onProgress);
      onSuccess?.(upload);
    } catch (error) {
      fail(error);
    }
  }
}

/** Opens the browser's own chooser, and sends to this server what is chosen there. */
export function chooseAndUpload(request: Request): void {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = listOf(request.accept).join(",");
  input.multiple = request.maxFiles > 1;
  // Some browsers forget the chooser of an element that is not on the page.
  input.hidden = true;
  document.body.append(input);
  input.addEventListener("cancel", () => input.remove());
  input.addEventListener("change", () => {
    input.remove();
    void uploadAll([...(input.files ?? [])], request);
  });
  input.click();
}
