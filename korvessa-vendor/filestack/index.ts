/*
 * Describes the part of the file picker that the program uses and opens a client for it. The
 * script has to be loaded first, because it sets the global `filestack`, from which a key then
 * makes the client.
 */
import { loadScript } from "../load-script";

/** A file that the service has taken. */
export type PickedFile = Readonly<{
  url: string;
  filename: string;
  mimetype: string;
  size: number;
  handle?: string;
}>;

export type PickerOptions = Readonly<{
  accept?: string | readonly string[] | null | false | undefined;
  maxFiles?: number;
  maxSize?: number;
  imageMax?: readonly [number, number];
  imageMin?: readonly [number, number];
  fromSources?: readonly string[];
  uploadInBackground?: boolean;
  onFileUploadFinished?: ((file: PickedFile) => void) | undefined;
  onFileUploadFailed?: ((file: unknown, error: unknown) => void) | undefined;
}>;

export type Client = Readonly<{ picker(options: PickerOptions): Readonly<{ open(): Promise<void> }> }>;

declare global {
  // Only `var` makes the name a property of `globalThis` for the type checker; `let` or `const`
  // would not.
  var filestack: Readonly<{ init(key: string): Client }> | undefined;
}

/** The client of the file service. Its library comes from the service itself. */
export async function openClient(library: string, key: string): Promise<Client> {
  await loadScript(library);
  // A script may load and still not set the global, so this is checked before the first use.
  if (!globalThis.filestack) throw new Error("The library of the file service is not what it should be");
  return globalThis.filestack.init(key);
}
