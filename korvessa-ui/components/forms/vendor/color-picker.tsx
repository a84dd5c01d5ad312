import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { ColorResult, HsvaColor } from "korvessa-vendor/react-color";
import { Suspense } from "korvessa-vendor/react";

const KitPicker = lazyPart(() => import("korvessa-ui/components/forms/vendor/kit-color-picker"));

/** A chosen colour: `hex` for most uses, `rgb` with how opaque it is. */
export type PickedColor = Omit<ColorResult, "rgb"> & Readonly<{ rgb: ColorResult["rgba"] }>;

export type ColorPickerProps = Readonly<{
  type?: "Chrome" | "Sketch" | "Hue" | undefined;
  value?: string | HsvaColor | null | undefined;
  onChange?: ((color: PickedColor) => void) | undefined;
  height?: number | string | undefined;
}>;

/** Picks any colour. */
export const ColorPicker = (props: ColorPickerProps) => (
  <Suspense>
    <KitPicker {...props} />
  </Suspense>
);

export default ColorPicker;
