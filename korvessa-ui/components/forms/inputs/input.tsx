import { useElement } from "korvessa-ui/components/forms/inputs/element";
import type { FormNotes, ReportsText } from "korvessa-ui/components/forms/inputs/element";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useImperativeHandle, useRef } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

export type InputProps = Omit<ComponentProps<"input">, "onChange" | "onBlur" | "value"> &
  ReportsText &
  FormNotes &
  Readonly<{
    value?: string | number | null | undefined;
    hide?: boolean | undefined;
    "data-cy"?: string | undefined;
  }>;

/** Browsers leave line breaks out of one line: the words around them would become one, and be stored so. */
const inOneLine = (value: string | number | undefined): string | number | undefined =>
  typeof value === "string" ? value.replace(/\s*[\r\n]+\s*/g, " ") : value;

/** The element behind all inputs of one line. */
export function Input({
  autoFocus = false,
  className,
  hide = false,
  ref,
  tabIndex = 0,
  type = "text",
  value,
  ...rest
}: InputProps) {
  const element = useRef<HTMLInputElement>(null);
  useImperativeHandle<HTMLInputElement | null, HTMLInputElement | null>(ref, () => element.current);
  // The page may still be about to move the focus elsewhere, for instance out of a closing dialog.
  useEffect(() => {
    if (!autoFocus) return undefined;
    const timer = setTimeout(() => element.current?.focus());
    return () => clearTimeout(timer);
  }, [autoFocus]);
  return (
    <input
      {...useElement(rest)}
      ref={element}
      className={clsx(className, "input", hide && "hide")}
      tabIndex={tabIndex}
      type={type}
      value={inOneLine(value === null ? "" : value)}
    />
  );
}

export default Input;
