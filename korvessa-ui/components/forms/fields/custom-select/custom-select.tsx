/*
 * Draws a select from plain elements, so that a caller can render each option as it likes. The
 * component turns the options into choices and finds the present one; `useMenu` keeps whether the
 * menu is open and where the cursor stands, and calls back with the index that was chosen. The
 * focus stays on the root element throughout, and the cursor is announced through
 * `aria-activedescendant`.
 */
import type { ChoiceOption } from "korvessa-ui/components/forms/fields/select/choices";
import { toChoice } from "korvessa-ui/components/forms/fields/select/choices";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { clsx } from "korvessa-vendor/clsx";
import { useId, useState } from "korvessa-vendor/react";
import type { KeyboardEvent, MouseEvent, ReactNode } from "korvessa-vendor/react";

type Key = string | number;

type CustomSelectProps = Readonly<{
  value?: Key | null | undefined;
  /** Gets the value of the option, null for the blank one, and its name. */
  onChange?: ((value: Key | null, name: string) => void) | undefined;
  options?: readonly ChoiceOption[] | undefined;
  className?: string | undefined;
  /** Lays the options out in columns. */
  columns?: boolean | undefined;
  single?: boolean | undefined;
  includeBlank?: boolean | undefined;
  /** Draws an option by its name and value. */
  optionRenderer?: ((name: string, value: Key) => ReactNode) | undefined;
  placeholder?: string | undefined;
  touched?: boolean | undefined;
  invalid?: boolean | undefined;
}>;

/**
 * The menu recognises the blank option by this very object and draws it without the renderer, so
 * it must not be copied.
 */
const BLANK = { name: "", value: "" };
const NOT_SET = "Not set";

const showValue = (_: string, value: Key): ReactNode => <span>{value}</span>;

/** How far a key moves the cursor in the open menu. */
const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** The open menu: the mouse and the keyboard move through it, and choose from it. */
function useMenu(length: number, present: number, choose: (index: number) => void) {
  const [isOpen, setIsOpen] = useState(false);
  // An index into the choices, or -1 when the cursor is on none.
  const [cursor, setCursor] = useState(-1);
  // Each opening starts at the present choice, not where the cursor was left the last time.
  const open = (): void => {
    setCursor(present);
    setIsOpen(true);
  };
  const close = (): void => setIsOpen(false);
  const onKeyDown = (event: KeyboardEvent): void => {
    const step = STEPS[event.key];
    const isChoice = event.key === "Enter" || event.key === " ";
    if (event.key === "Escape") return close();
    // Other keys, such as Tab, keep their usual effect.
    if (!step && !isChoice) return;
    // Keeps the arrows and the space bar from scrolling the page.
    event.preventDefault();
    // The first key only opens the menu; the cursor moves from the second one on.
    if (!isOpen) return open();
    // The cursor stops at both ends. Of three options, down from 2 gives min(3, 2) = 2; up from -1
    // gives max(-2, 0) = 0. With no options it stays at -1.
    if (step) return setCursor(Math.min(Math.max(cursor + step, 0), length - 1));
    choose(cursor);
    close();
  };
  // A click on an option bubbles up to here after the option has reported itself, and that is what
  // closes the menu.
  const onClick = (event: MouseEvent): void => {
    event.preventDefault();
    if (isOpen) close();
    else open();
  };
  return { isOpen, cursor, close, handlers: { onClick, onKeyDown } };
}

/** A select whose options can look like anything: colours, widths, shapes. */
function CustomSelect({
  value,
  onChange,
  options = [],
  className,
  columns = false,
  single = true,
  includeBlank = false,
  optionRenderer = showValue,
  placeholder,
  touched = false,
  invalid = false,
}: CustomSelectProps) {
  const [isFocused, setIsFocused] = useState(false);
  const labelling = useLabelling();
  const id = useId();
  const choices = [...(includeBlank ? [BLANK] : []), ...options.map(toChoice)];
  // Zero is a value; only null, undefined, an empty text and "unset" are not.
  const hasValue = value != null && value !== "" && value !== "unset";
  const shown = hasValue ? value : placeholder || NOT_SET;
  // The placeholder is looked up among the choices as well: if it is the value of an option, the
  // name of that option goes to the renderer. Otherwise the text itself serves as the name.
  const label = choices.find((choice) => choice.value === shown)?.name ?? String(shown);

  const choose = (index: number): void => {
    const choice = choices[index];
    // An index without a choice, such as -1, reports nothing.
    if (choice) onChange?.(choice.value === "" ? null : choice.value, choice.name);
  };
  // Compared strictly, so the number 1 does not find an option with the text "1". Without a match
  // this is -1, and the first arrow down goes to the first option.
  const present = choices.findIndex((choice) => choice.value === value);
  const { isOpen, cursor, close, handlers } = useMenu(choices.length, present, choose);
  return (
    <div
      {...labelling}
      className={clsx(className, "sSelect", {
        "sSelect--single": single,
        "sSelect--columns": columns,
        "is-open": isOpen,
        "is-focused": isFocused,
        "has-value": hasValue,
        error: touched && invalid,
      })}
      role="combobox"
      aria-expanded={isOpen}
      aria-controls={id}
      aria-activedescendant={isOpen && cursor >= 0 ? `${id}${cursor}` : undefined}
      // The keyboard reaches it too.
      tabIndex={0}
      {...handlers}
      onFocus={() => setIsFocused(true)}
      onBlur={() => {
        setIsFocused(false);
        // The keys only reach the menu while the root has the focus, so it does not stay open
        // without it.
        close();
      }}
    >
      <div className="sSelect-control select input small">
        <div className="sSelect-multi-value-wrapper">
          <div className="sSelect-value">
            <span className="sSelect-value-label">{optionRenderer(label, shown)}</span>
          </div>
        </div>
        <span className="sSelect-arrow-zone">
          <span className="sSelect-arrow" />
        </span>
      </div>
      <div className="sSelect-menu-outer">
        <div className="sSelect-menu" id={id} role="listbox">
          {choices.map((choice, index) => (
            <div
              key={choice.value}
              id={`${id}${index}`}
              className={clsx("sSelect-option", {
                "is-selected": choice.value === value,
                "is-focused": index === cursor,
              })}
              role="option"
              aria-selected={choice.value === value}
              onClick={() => choose(index)}
            >
              {choice !== BLANK && optionRenderer(choice.name, choice.value)}
            </div>
          ))}
        </div>
      </div>
    </div>
  );
}

export default CustomSelect;
