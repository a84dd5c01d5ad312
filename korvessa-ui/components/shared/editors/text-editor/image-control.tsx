import ImagePicker from "korvessa-ui/components/forms/fields/image-picker";
import { showFileUploadDialog } from "korvessa-ui/components/forms/fields/single-file-picker/file-upload-api";
import { clsx } from "korvessa-vendor/clsx";
import { randomId } from "korvessa-platform/random";
import type { TextImage } from "./text-form";

type Props = Readonly<{
  className?: string | undefined;
  onImageUploaded: (image: TextImage) => void;
  onClick?: (() => void) | undefined;
}>;

/** Uploads a picture that goes with a text. */
export const ImageControl = ({ className, onImageUploaded, onClick }: Props) => (
  <ImagePicker
    className={clsx("image-picker", className)}
    label=""
    icon="image"
    showFileUploadDialog={showFileUploadDialog}
    onSuccess={({ filename, url }) => onImageUploaded({ id: randomId(), src: url, alt: filename })}
    onClick={onClick}
  />
);
