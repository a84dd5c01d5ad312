/*
 * Shows the choices of a filter as toggle buttons. What is chosen is derived from the `value` prop
 * at each render and kept nowhere else, so a press reports the whole next selection through
 * `onChange` and waits for the parent to hand it back.
 */
import { choicesOf } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import type { FilterInputProps } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import { clsx } from "korvessa-vendor/clsx";
import { compact, xor } from "korvessa-vendor/lodash";
import { isValidElement } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

/** What is chosen, also where the address has told it as a single text. */
export const chosenOf = (value: unknown): string[] => compact([value].flat()).map(String);

/**
 * A label that is an element is named by its `name` prop. Undefined leaves out the aria-label, so
 * the button's content names it.
 */
const nameOf = (label: ReactNode): string | undefined => {
  if (typeof label === "string") return label;
  return isValidElement<{ name?: string }>(label) ? label.props.name : undefined;
};

/** Asks for those who have one of these choices. */
export function ListFilter({ value, options, onChange, onItemClick }: FilterInputProps) {
  const chosen = chosenOf(value);
  const turn = (targetValue: string): void => {
    // `xor` adds a missing choice and drops a present one: ["a", "b"] turned by "b" gives ["a"],
    // by "c" gives ["a", "b", "c"].
    const next = xor(chosen, [targetValue]);
    // An empty selection is reported as null, which ends the filter.
    onChange({ targetValue, value: next.length > 0 ? next : null });
    onItemClick?.();
  };
  return (
    <ul className="sfs_filter-group">
      {choicesOf(options).map((option) => {
        const isChosen = chosen.includes(option.value);
        return (
          <li key={option.value} className={clsx(isChosen && "active")}>
            <button
              type="button"
              id={`button-${option.value}`}
              aria-pressed={isChosen}
              aria-label={nameOf(option.label)}
              onClick={({ currentTarget }) => {
                // The list answers later; the choice is seen at once.
                currentTarget.setAttribute("aria-pressed", String(!isChosen));
                turn(option.value);
              }}
            >
              {option.label}
            </button>
          </li>
        );
      })}
    </ul>
  );
}
