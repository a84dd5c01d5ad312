/*
 * Offers colours for the option in progress, either from a fixed palette or freely by hue and hex
 * code. The picker's isColorPickerVisible decides which of the two is mounted. Both read the
 * colour from optionToAdd and report a new one through onChangeColor, so the picker owns the
 * colour and only half-typed hex text lives here.
 */
import type { Picker } from "korvessa-ui/components/shared/advanced-response-picker/use-picker";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { clsx } from "korvessa-vendor/clsx";
import { darken, hslToColorString, parseToHsl } from "korvessa-vendor/polished";
import { Suspense, useState } from "korvessa-vendor/react";

/**
 * Loaded when the free choice is first shown; until then Suspense leaves its place empty.
 */
const Hue = lazyPart(() => import("korvessa-ui/components/shared/kit/hue"));

/**
 * Shades are compared as plain text to find the selected one, so they must stay in lower case, the
 * form in which HexInput reports colours.
 */
const PALETTE = [
  ["Red", "#e5484d"],
  ["Orange", "#f2711c"],
  ["Yellow", "#fbbd08"],
  ["Lime", "#b5cc18"],
  ["Green", "#21ba45"],
  ["Teal", "#00b5ad"],
  ["Blue", "#2185d0"],
  ["Violet", "#6435c9"],
  ["Purple", "#a333c8"],
  ["Pink", "#e03997"],
  ["Brown", "#a5673f"],
  ["Grey", "#767676"],
] as const;

/**
 * Three or six digits, with or without the hash; the group holds the digits alone. "fff" and
 * "#21BA45" match, "#21BA" does not.
 */
const HEX = /^#?((?:[\da-f]{3}){1,2})$/i;

type ColorProps = Readonly<{ color: string | undefined; onChangeColor: (color: string) => void }>;

/** Takes a colour as soon as what is typed is one. */
function HexInput({ color = "", onChangeColor }: ColorProps) {
  // Undefined means that nothing is being typed and the real colour shows. Leaving the field
  // returns to that, which drops unfinished text.
  const [typed, setTyped] = useState<string>();
  const change = (text: string): void => {
    setTyped(text);
    // Typing "#21BA45" reports "#21b" after three digits, nothing at four or five, and "#21ba45"
    // at the sixth.
    const digits = HEX.exec(text.trim())?.[1];
    if (digits) onChangeColor(`#${digits.toLowerCase()}`);
  };
  return (
    <input
      className="input hex_input"
      placeholder="Hex"
      aria-label="Hex"
      value={typed ?? color}
      onChange={({ currentTarget }) => change(currentTarget.value)}
      onBlur={() => setTyped(undefined)}
    />
  );
}

/**
 * The test comes first because parseToHsl throws on text that it cannot parse. No colour, or one
 * not in hex, puts the slider at 0.
 */
const hueOf = (color: string | undefined): number => (color && HEX.test(color) ? parseToHsl(color).hue : 0);

/**
 * Only the hue is taken from the slider; saturation and lightness are fixed, so moving it replaces
 * those of the earlier colour. A hue of 120 gives "#26d926".
 */
const FreeColor = ({ color, onChangeColor }: ColorProps) => (
  <>
    <div className="arp_color-hue-picker">
      <Suspense>
        <Hue
          height={14}
          hue={hueOf(color)}
          onChange={({ h }) => onChangeColor(hslToColorString({ hue: h, saturation: 0.7, lightness: 0.5 }))}
        />
      </Suspense>
    </div>
    <div className="arp_color-hex-input">
      <HexInput color={color} onChangeColor={onChangeColor} />
    </div>
  </>
);

const Palette = ({ color, onChangeColor }: ColorProps) =>
  PALETTE.map(([name, shade]) => (
    <button
      key={shade}
      type="button"
      className={clsx("arp_color-picker-item", shade === color && "m-selected")}
      style={{ backgroundColor: shade, border: `1px solid ${darken(0.1, shade)}` }}
      aria-label={name}
      aria-pressed={shade === color}
      onClick={() => onChangeColor(shade)}
    />
  ));

/** Gives the option that is being added or changed its colour. */
export function ColorBar({ picker }: Readonly<{ picker: Picker }>) {
  const { optionToAdd, isColorPickerVisible, onChangeColor, onTogglePicker, onRemoveColor } = picker;
  // Turns null into undefined, since the default of HexInput applies to undefined alone.
  const colors = { color: optionToAdd?.color ?? undefined, onChangeColor };
  return (
    <div className="arp_color-picker">
      <span className="arp_color-picker-label">Colors</span>
      {isColorPickerVisible ? <FreeColor {...colors} /> : <Palette {...colors} />}
      <a
        {...BUTTON_ROLE}
        className="arp_color-picker-button"
        data-cy="color-picker-button"
        onClick={onTogglePicker}
      >
        {isColorPickerVisible ? "Close" : "Picker"}
      </a>
      <a {...BUTTON_ROLE} className="arp_color-picker-button" onClick={onRemoveColor}>
        No Color
      </a>
    </div>
  );
}
