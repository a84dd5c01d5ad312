import { clsx } from "korvessa-vendor/clsx";
import type { ComponentProps } from "korvessa-vendor/react";

export type TextAreaProps = Omit<ComponentProps<"textarea">, "onChange" | "onBlur" | "value"> &
  Readonly<{
    value?: string | null | undefined;
    /** Gets the text; null when there is none. */
    onChange?: ((value: string | null) => void) | undefined;
    onBlur?: ((value: string | null) => void) | undefined;
    "data-cy"?: string | undefined;
  }>;

type Edited = Readonly<{ currentTarget: HTMLTextAreaElement }>;

export const TextArea = ({ className, value, onChange, onBlur, ...rest }: TextAreaProps) => (
  <textarea
    {...rest}
    className={clsx(className, "input")}
    value={value ?? ""}
    onChange={({ currentTarget }: Edited) => onChange?.(currentTarget.value || null)}
    onBlur={({ currentTarget }: Edited) => onBlur?.(currentTarget.value || null)}
  />
);

export default TextArea;
