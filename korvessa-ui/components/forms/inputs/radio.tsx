import { Input } from "korvessa-ui/components/forms/inputs/input";
import type { InputProps } from "korvessa-ui/components/forms/inputs/input";

export type RadioProps = Omit<InputProps, "value"> & Readonly<{ value?: InputProps["value"] | boolean }>;

/** Reports its value as text when it is chosen. Whoever only passes it with the keyboard chooses nothing. */
export const Radio = ({ value, onBlur, ...rest }: RadioProps) => (
  <Input {...rest} type="radio" value={String(value ?? "")} onBlur={() => onBlur?.()} />
);
