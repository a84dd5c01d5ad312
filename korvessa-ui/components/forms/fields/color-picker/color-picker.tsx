/*
 * Joins a preview, a text input and a pop-up picker into one field that has a single focus for the
 * form. The root element catches focus, blur and keys of its parts, and one flag decides whether
 * the picker is open. Typed and picked colours both go out through `onChange`, with a leading
 * pound; the field keeps no colour of its own.
 */
import { colorText } from "korvessa-ui/components/forms/fields/color-picker/color-text";
import { Text } from "korvessa-ui/components/forms/inputs";
import { Unlabelled, useLabelling } from "korvessa-ui/components/forms/labelling";
import { ColorPicker as Picker } from "korvessa-ui/components/forms/vendor/color-picker";
import type { PickedColor } from "korvessa-ui/components/forms/vendor/color-picker";
import { clsx } from "korvessa-vendor/clsx";
import { useRef, useState } from "korvessa-vendor/react";
import type { FocusEvent, KeyboardEvent } from "korvessa-vendor/react";

export type ColorPickerProps = Readonly<{
  name?: string | undefined;
  value?: string | null | undefined;
  /** The colour that holds while there is none. */
  placeholder?: string | undefined;
  onChange?: ((color: string | null) => void) | undefined;
  onBlur?: (() => void) | undefined;
  onFocus?: (() => void) | undefined;
  /** Looks like a select. */
  showArrow?: boolean | undefined;
  className?: string | undefined;
  onlyPreview?: boolean | undefined;
  touched?: boolean | undefined;
  invalid?: boolean | undefined;
}>;

/**
 * Takes off one leading pound, if there is one.
 */
const withoutPound = (color: string): string => color.replace(/^#/, "");

/** Shows a colour, takes it as a text, and opens a picker while it has the focus. */
export function ColorPicker({
  name,
  value,
  placeholder,
  onChange,
  onBlur,
  onFocus,
  showArrow = false,
  className,
  onlyPreview = false,
  touched = false,
  invalid = false,
}: ColorPickerProps) {
  // Tells whether the focus is still inside the field when a part of it loses it.
  const rootRef = useRef<HTMLDivElement>(null);
  const [isActive, setIsActive] = useState(false);
  const labelling = useLabelling();
  const color = value ?? "";
  // An empty text, null and the word "unset" all count as no colour; the placeholder is then
  // previewed and given to the picker.
  const isUnset = color === "" || color === "unset";

  // Focus events bubble in React, so this also runs when the focus moves between the parts. The
  // check keeps `onFocus` from being reported again while the field is active.
  const enter = (): void => {
    if (isActive) return;
    setIsActive(true);
    onFocus?.();
  };
  /** The focus may go from one part of the field to another. */
  const leave = ({ relatedTarget }: FocusEvent): void => {
    // Without a related target the focus has gone nowhere in the page, which counts as leaving.
    if (relatedTarget instanceof Node && rootRef.current?.contains(relatedTarget)) return;
    setIsActive(false);
    onBlur?.();
  };
  // Escape closes the picker but leaves the focus where it is, so `onBlur` is not called yet. The
  // event is stopped only when there was a picker to close; otherwise it goes on to whatever
  // surrounds the field.
  const press = (event: KeyboardEvent): void => {
    if (event.key !== "Escape" || !isActive) return;
    event.stopPropagation();
    setIsActive(false);
  };
  // Both "0b5a6b" and "#0b5a6b" are reported as "#0b5a6b". Null and an empty text go out as they
  // are, without a pound.
  const type = (text: string | null): void => onChange?.(text && `#${withoutPound(text)}`);
  const pick = (picked: PickedColor): void => onChange?.(colorText(picked));

  // With `onlyPreview` there is no text input, so the preview button carries the labelling of the
  // form in its place.
  const parts = (
    <>
      <button
        type="button"
        className="color-preview"
        aria-label={onlyPreview ? undefined : "Choose a colour"}
        {...(onlyPreview && labelling)}
      >
        <span style={{ backgroundColor: (isUnset ? placeholder : color) || undefined }} />
      </button>
      {!onlyPreview && (
        <>
          <span className="pound-symbol">#</span>
          <Text
            className="full"
            name={name}
            value={isUnset ? "" : withoutPound(color)}
            placeholder={placeholder ? withoutPound(placeholder) : "Not set"}
            autoComplete="off"
            onChange={type}
          />
        </>
      )}
      {isActive && (
        <div className="color-overlay">
          <Unlabelled>
            <Picker value={isUnset ? placeholder : color} onChange={pick} />
          </Unlabelled>
        </div>
      )}
      {showArrow && <span className="color-arrow" />}
    </>
  );
  return (
    <div
      ref={rootRef}
      className={clsx(className, "color-picker", {
        "with-arrow": showArrow,
        active: isActive,
        error: touched && invalid,
        unset: isUnset,
      })}
      // A click on what cannot take the focus itself must not take it from the field.
      tabIndex={-1}
      onFocus={enter}
      onBlur={leave}
      onKeyDown={press}
    >
      {showArrow ? parts : <div className="color-picker-inner">{parts}</div>}
    </div>
  );
}

export default ColorPicker;
