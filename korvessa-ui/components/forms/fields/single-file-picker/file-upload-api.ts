import { settings } from "korvessa-platform/settings";
import { chooseAndUpload } from "korvessa-ui/components/forms/fields/single-file-picker/choose-and-upload";
import { showFailed } from "korvessa-ui/notifications/notices";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { openClient } from "korvessa-vendor/filestack";
import type { Client, PickedFile, PickerOptions } from "korvessa-vendor/filestack";

declare global {
  var fileStackClient: Client | undefined;
}

const LIBRARY = serviceAddress(
  "fileServiceLibrary",
  "https://static.filestackapi.com/filestack-js/3.x.x/filestack.min.js",
);

/** How long after the start the client comes, so that it does not hold up the first page. */
const PATIENCE = 200;

const DEFAULTS = {
  accept: ["image/jpeg", "image/png", "image/vnd.microsoft.icon", "image/svg+xml", "image/gif"],
  maxFiles: 1,
  uploadInBackground: false,
  maxSize: 10_485_760,
  fromSources: ["local_file_system", "url", "onedrive", "facebook", "instagram"],
} as const;

export type UploadOptions = PickerOptions &
  Readonly<{
    /** How much of the file has arrived, from 0 to 1. Told only where this server keeps the files. */
    onProgress?: ((part: number) => void) | undefined;
  }>;

export type UploadRequest = Readonly<{
  /** Gets each file that was uploaded. */
  onSuccess?: ((file: PickedFile) => void) | undefined;
  /** Gets what was refused or has failed, with words for the member. */
  onError?: ((error: unknown) => void) | undefined;
  options?: UploadOptions | undefined;
}>;

/** Nothing without a file service. */
export let fileStackClient: Client | undefined;

let opening: Promise<Client> | undefined;

const keyOfService = (): string | undefined => textOf(settings.public, "filepickerKey");

function open(key: string): Promise<Client> {
  opening ??= openClient(LIBRARY, key)
    .then((client) => {
      fileStackClient = client;
      globalThis.fileStackClient = client;
      return client;
    })
    .catch((error: unknown) => {
      opening = undefined;
      throw error;
    });
  return opening;
}

if (isAdmin || isApp)
  setTimeout(() => {
    const key = keyOfService();
    if (key) open(key).catch((error: unknown) => _console.warn("The file service is not there yet:", error));
  }, PATIENCE);

/** Lets the member choose files and uploads them: to the file service where there is one, else to this server. */
export function showFileUploadDialog({
  onSuccess,
  onError,
  options: { onProgress, ...given } = {},
}: UploadRequest): void {
  const { accept, ...options } = { ...DEFAULTS, ...given };
  const chosen = { ...options, ...(accept && accept.length > 0 && { accept }) };
  const key = keyOfService();
  if (!key) return chooseAndUpload({ onSuccess, onError, onProgress, ...chosen });
  const client = fileStackClient ? Promise.resolve(fileStackClient) : open(key);
  client
    .then((service) =>
      service
        .picker({
          ...chosen,
          onFileUploadFinished: onSuccess,
          onFileUploadFailed: (_, error) => onError?.(error),
        })
        .open(),
    )
    .catch((error: unknown) => {
      showFailed("Files cannot be uploaded now. Please try again in a moment.");
      onError?.(error);
    });
}
