import { Image as Picture } from "korvessa-collections/obj-factories/images/samples/images";
import { withAttributes } from "korvessa-utilities/common/factories";
import type { Factory } from "korvessa-vendor/factory";

/** The address of one of the example event's own files. */
export const file = (name: string): string => `/example-event/${name}`;

/** Takes the place of a widget's sample picture. */
export const picture = (filename: string): Factory =>
  withAttributes(Picture, { url: file(filename), filename, mimetype: "image/svg+xml" });
