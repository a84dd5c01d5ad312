/*
 * Lists the answers to a question with a letter and a checkbox each, and an error below when the
 * field was touched and has one. It keeps no selection of its own: the chosen keys are worked out
 * from `value` on each render. Clicks on an answer and changes of its checkbox both go through
 * `toggle`, which hands the complete new list to `onChange`, so the parent has to pass it back for
 * the display to change.
 */
import { errorText } from "korvessa-ui/components/forms/error-text";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { Checkbox } from "korvessa-ui/components/orvane-ui/checkbox";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { ALPHABET } from "korvessa-utilities/constants/alphabet";
import { useId } from "korvessa-vendor/react";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";

type Key = string | number;

export type MultiChoiceProps = Readonly<{
  options?: readonly Readonly<{ key: Key; value: ReactNode }>[] | null | undefined;
  /** The keys of the chosen answers, or one of them. */
  value?: Key | readonly Key[] | null | undefined;
  onChange?: ((keys: readonly Key[]) => void) | undefined;
  allowMultiple?: boolean | undefined;
  disabled?: boolean | undefined;
  meta?: Readonly<{ touched?: boolean | undefined; error?: unknown }> | undefined;
  styleName?: StyleName | undefined;
}>;

/**
 * `Array.isArray` alone does not rule out a readonly array in the other branch of a condition;
 * this guard does, so what remains there can be treated as a single key.
 */
const isList = (value: MultiChoiceProps["value"]): value is readonly Key[] => Array.isArray(value);

/** A click on the checkbox reaches the answer around it as well, and would take itself back. */
const stop = (event: MouseEvent): void => event.stopPropagation();

/** The answers to a question, each with its letter. */
export function MultiChoice({
  options,
  value,
  onChange,
  allowMultiple = false,
  disabled = false,
  meta,
  styleName = styleNameDefault,
}: MultiChoiceProps) {
  const labelling = useLabelling();
  const id = useId();
  // Without options nothing is drawn, not even an error. The return has to stay below the hooks,
  // which must run in the same order on each render.
  if (!options?.length) return null;
  const isWrong = Boolean(meta?.touched && meta.error);
  // A single key is treated as a list of one: "b" becomes ["b"].
  const chosen = isList(value) ? value : value ? [value] : [];
  const toggle = (key: Key): void => {
    // The list item keeps its click handler when the field is disabled, so this check is what
    // stops such a click.
    if (disabled) return;
    // With several allowed, ["a", "c"] and a click on "b" give ["a", "c", "b"], in order of
    // choosing; a click on "a" gives ["c"]. With one allowed, ["a"] becomes ["b"] on "b", and []
    // on another click on "a".
    const others = allowMultiple ? chosen.filter((one) => one !== key) : [];
    onChange?.(chosen.includes(key) ? others : [...others, key]);
  };
  // An error of this field marks the list as invalid; otherwise the mark that comes with
  // `labelling` stays.
  return (
    <>
      <ul {...labelling} {...styleName("answers")} aria-invalid={isWrong || labelling?.["aria-invalid"]}>
        {options.map(({ key, value: text }, position) => {
          // Keys are compared without conversion, so 1 and "1" are different answers.
          const isChosen = chosen.includes(key);
          // The same id goes on the text's span below, which gives the checkbox its accessible
          // name. `useId` keeps it apart from other questions on the page.
          const input = { disabled, "aria-labelledby": `${id}${position}` };
          // Answers beyond the end of `ALPHABET` get "-" in place of a letter.
          return (
            // The checkbox in it does the same by key.
            <li key={key} {...styleName("answer", isChosen && "m-selected")} onClick={() => toggle(key)}>
              <span {...styleName("answerOrder")}>{ALPHABET[position]?.toUpperCase() ?? "-"}.</span>
              <span {...styleName("answerText")} id={input["aria-labelledby"]}>
                {text}
              </span>
              <span role="presentation" onClick={stop}>
                <Checkbox className="m-large" checked={isChosen} input={input} onChange={() => toggle(key)} />
              </span>
            </li>
          );
        })}
      </ul>
      {isWrong && (
        <div className="m-block field error" role="alert">
          <span className="input-message">{errorText(meta?.error)}</span>
        </div>
      )}
    </>
  );
}
