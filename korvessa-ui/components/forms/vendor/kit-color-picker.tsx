/*
 * Puts three pickers of react-color behind one set of props. A value of whatever form is first
 * turned into HSVA, which the pickers work with; each pick goes out through `color`, with its
 * `rgba` under the name `rgb`, as `PickedColor` wants it.
 */
import type { ColorPickerProps } from "korvessa-ui/components/forms/vendor/color-picker";
import {
  Chrome,
  color,
  hexToHsva,
  Hue,
  rgbaStringToHsva,
  Sketch,
  validHex,
} from "korvessa-vendor/react-color";
import type { HsvaColor } from "korvessa-vendor/react-color";

const WHITE: HsvaColor = { h: 0, s: 0, v: 100, a: 1 };

/**
 * Texts are tried as hex first, then as rgb or rgba by how they begin. An empty value, or a text
 * such as `red` that is neither, gives opaque white; an object is taken as it is.
 */
function toHsva(value: ColorPickerProps["value"]): HsvaColor {
  if (!value) return WHITE;
  if (typeof value !== "string") return value;
  if (validHex(value)) return hexToHsva(value);
  return value.startsWith("rgb") ? rgbaStringToHsva(value) : WHITE;
}

/** A grey has no hue that could be seen to change. */
const withHue = (from: HsvaColor, h: number): HsvaColor =>
  from.s === 0 || from.v === 0 ? { h, s: 100, v: 100, a: from.a } : { ...from, h };

/**
 * Areas in which a colour is dragged do nothing with keys, and have no names. Whoever uses the keyboard enters its
 * figures.
 */
function skipDragged(picker: HTMLElement | null): void {
  // With -1 an area is left out when somebody goes through the page with Tab.
  for (const area of picker?.querySelectorAll<HTMLElement>(".w-color-interactive") ?? []) area.tabIndex = -1;
}

function Picker({ type = "Sketch", value, onChange, height }: ColorPickerProps) {
  const hsva = toHsva(value);
  const pick = (picked: HsvaColor): void => {
    const result = color(picked);
    onChange?.({ ...result, rgb: result.rgba });
  };
  // From white, whose saturation is 0, a hue of 120 is reported as full green, #00ff00; a colour
  // that shows its hue keeps its other figures.
  if (type === "Hue")
    return <Hue hue={hsva.h} height={height} onChange={({ h }) => pick(withHue(hsva, h))} />;
  const common = {
    color: hsva,
    style: { height },
    onChange: (picked: { hsva: HsvaColor }) => pick(picked.hsva),
  };
  return type === "Chrome" ? <Chrome {...common} /> : <Sketch {...common} presetColors={false} />;
}

export default function KitColorPicker(props: ColorPickerProps) {
  // The element is there for the ref to search in; `contents` gives it no box, so the layout stays
  // as without it.
  return (
    <div ref={skipDragged} style={{ display: "contents" }}>
      <Picker {...props} />
    </div>
  );
}
