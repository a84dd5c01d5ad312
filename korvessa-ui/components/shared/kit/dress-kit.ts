import { lookOf } from "korvessa-styles/styles/look";
import type { StyleContext } from "korvessa-utilities/common/styles";
import { setKitLook } from "korvessa-vendor/antd/theme";
import type { KitLook } from "korvessa-vendor/antd/theme";

const pixels = (length: string, otherwise: number): number => Number.parseFloat(length) || otherwise;

function kitLookOf(context: StyleContext): KitLook {
  const look = lookOf(context);
  const fontSize = pixels(look.fontSize, 14);
  return {
    ...look,
    fontSize,
    radius: pixels(look.radius, 0),
    controlHeight: context.isMobile ? 44 : 40,
    // Phones zoom into an input whose text is smaller.
    controlFontSize: context.isMobile ? Math.max(fontSize, 16) : fontSize,
  };
}

let dressedBy: StyleContext | undefined;

/** Has the component kit look as the community does, by the style context of the whole community. */
export function dressKit(context: StyleContext): void {
  if (context === dressedBy) return;
  dressedBy = context;
  setKitLook(kitLookOf(context));
}
