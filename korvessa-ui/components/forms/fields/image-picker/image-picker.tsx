import { Button } from "korvessa-ui/components/forms/fields/button/button";
import type { UploadRequest } from "korvessa-ui/components/forms/fields/single-file-picker/file-upload-api";
import { Image } from "korvessa-ui/components/image/image";
import { compact } from "korvessa-vendor/lodash";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";

type ImagePickerProps = UploadRequest &
  Readonly<{
    /** Opens the dialog: the one of `file-upload-api`, which brings more code than a button needs. */
    showFileUploadDialog?: ((request: UploadRequest) => void) | undefined;
    onClick?: ((event: MouseEvent) => void) | undefined;
    /** The picture that is there. */
    fileUrl?: string | undefined;
    preview?: boolean | undefined;
    label?: ReactNode;
    icon?: string | undefined;
    buttonStyle?: string | undefined;
    buttonStyles?: readonly string[] | undefined;
    className?: string | undefined;
    disabled?: boolean | undefined;
    title?: string | undefined;
  }>;

const NOTHING = (): void => {};

/** Uploads a picture, and shows the one that is there. */
function ImagePicker({
  showFileUploadDialog = NOTHING,
  onSuccess = NOTHING,
  onError = NOTHING,
  options,
  onClick,
  fileUrl,
  preview = true,
  label = "Add Image",
  icon,
  buttonStyle = "",
  buttonStyles = ["light", "small"],
  className,
  disabled = false,
  title,
}: ImagePickerProps) {
  const pick = (event: MouseEvent): void => {
    event.preventDefault();
    showFileUploadDialog({ onSuccess, onError, options });
    onClick?.(event);
  };
  const button = (
    <Button
      type="button"
      buttonStyles={compact([buttonStyle, ...buttonStyles])}
      {...{ disabled, icon, label, title }}
      className={preview ? undefined : className}
      // An icon alone has to say what it does.
      aria-label={label ? undefined : (title ?? "Add image")}
      onClick={pick}
    />
  );
  if (!preview) return button;
  return (
    <div className={className}>
      {button}
      {fileUrl && <Image src={fileUrl} />}
    </div>
  );
}

export default ImagePicker;
