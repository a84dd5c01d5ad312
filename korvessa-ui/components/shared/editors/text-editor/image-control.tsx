/*
 * Offers a button that lets a picture be chosen and hands it on as a `TextImage`. Each chosen
 * picture gets a new random id, so the same file taken twice gives two images.
 */
import ImagePicker from "korvessa-ui/components/forms/fields/image-picker";
import { choosePicture } from "korvessa-ui/components/shared/editors/choose-picture";
import { clsx } from "korvessa-vendor/clsx";
import { randomId } from "korvessa-platform/random";
import type { RefObject } from "korvessa-vendor/react";
import type { TextImage } from "./text-form";

type Props = Readonly<{
  className?: string | undefined;
  /** Where the text stands. */
  placeRef: RefObject<Element | null>;
  /**
   * Gets the new image alone; joining it to those already there is left to the caller.
   */
  onImageUploaded: (image: TextImage) => void;
  onClick?: (() => void) | undefined;
}>;

/** Uploads a picture that goes with a text. */
export const ImageControl = ({ className, placeRef, onImageUploaded, onClick }: Props) => (
  <ImagePicker
    className={clsx("image-picker", className)}
    label=""
    icon="image"
    showFileUploadDialog={() =>
      choosePicture(placeRef.current, ({ filename, url }) =>
        onImageUploaded({ id: randomId(), src: url, alt: filename }),
      )
    }
    onClick={onClick}
  />
);
