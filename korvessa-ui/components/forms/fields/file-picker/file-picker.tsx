/*
 * Draws an upload button and, when `fileUrl` is set, a link to that file. No upload happens here:
 * a click hands the options and the callbacks to the `filepicker` function from the props, and
 * whoever supplies that function reports back through them. The component keeps no state, so the
 * link changes when the parent passes another `fileUrl`.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import type { UploadRequest } from "korvessa-ui/components/forms/fields/single-file-picker/file-upload-api";
import { compact } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";

type Options = UploadRequest["options"];

type FilePickerProps = Pick<UploadRequest, "onSuccess" | "onError" | "options"> &
  Readonly<{
    /** Opens the dialog. */
    filepicker?:
      | ((
          action: "pick",
          options: Options,
          onSuccess: UploadRequest["onSuccess"],
          onError: UploadRequest["onError"],
          onProgress: ((part: number) => void) | undefined,
        ) => void)
      | undefined;
    onProgress?: ((part: number) => void) | undefined;
    fileUrl?: string | undefined;
    label?: ReactNode;
    icon?: string | undefined;
    buttonStyle?: string | undefined;
    buttonStyles?: readonly string[] | undefined;
    className?: string | undefined;
    disabled?: boolean | undefined;
  }>;

/**
 * Stands in for a missing `filepicker` or `onSuccess`, so a click without them does nothing and
 * needs no check. `onProgress` has no such default and can reach `filepicker` as undefined.
 */
const NOTHING = (): void => {};

/** Uploads a file, and links to the one that is there. */
const FilePicker = memo(function FilePicker({
  filepicker = NOTHING,
  onSuccess = NOTHING,
  onError,
  onProgress,
  options,
  fileUrl,
  label = "Upload file",
  icon,
  buttonStyle = "",
  buttonStyles = ["light", "small"],
  className,
  disabled = false,
}: FilePickerProps) {
  const pick = (event: MouseEvent): void => {
    event.preventDefault();
    filepicker("pick", options, onSuccess, onError, onProgress);
  };
  // `compact` drops falsy entries, so a blank `buttonStyle` leaves no gap in the list, while
  // "wide" with the default styles would give ["wide", "light", "small"].
  return (
    <div>
      <Button
        type="button"
        buttonStyles={compact([buttonStyle, ...buttonStyles])}
        {...{ className, disabled, icon, label }}
        onClick={pick}
      />
      {fileUrl && (
        <a href={fileUrl} target="_blank" rel="noopener noreferrer">
          Current file
        </a>
      )}
    </div>
  );
});

export default FilePicker;
