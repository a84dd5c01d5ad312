import { showFileUploadDialog } from "korvessa-ui/components/forms/fields/single-file-picker/file-upload-api";
import { holdForm } from "korvessa-ui/composers/with-redux-form/on-its-way";
import { _console } from "korvessa-utilities/common/console";
import { FILE_PICKER_IMAGE_OPTIONS } from "korvessa-utilities/constants/file-picker-options";
import type { PickedFile } from "korvessa-vendor/filestack";

/** Lets somebody choose a picture for the text at a place. The form around it is not sent before it has arrived. */
export function choosePicture(
  place: Element | null | undefined,
  onSuccess: (file: PickedFile) => void,
): void {
  let end: ReturnType<typeof holdForm> | undefined;
  showFileUploadDialog({
    options: {
      ...FILE_PICKER_IMAGE_OPTIONS.text,
      onProgress: () => {
        end ??= holdForm(place);
      },
    },
    onSuccess: (file) => {
      onSuccess(file);
      end?.(true);
    },
    onError: (error) => {
      _console.error("Error selecting image to upload", error);
      end?.(false);
    },
  });
}
