import { Input } from "korvessa-ui/components/forms/inputs/input";
import type { InputProps } from "korvessa-ui/components/forms/inputs/input";
import { useState } from "korvessa-vendor/react";

type Value = string | number | null | undefined;
type Bounds = Readonly<{
  min?: number | string | null | undefined;
  max?: number | string | null | undefined;
}>;

export type NumberInputProps = Omit<InputProps, "min" | "max" | "onChange" | "onBlur" | "meta"> &
  Bounds &
  Readonly<{
    /** Gets a number where there are bounds, else the text as it was typed. */
    onChange?: ((value: string | number | null) => void) | undefined;
    onBlur?: ((value: string | number | null) => void) | undefined;
    meta?: Readonly<{ initial?: unknown }> | undefined;
  }>;

function constrain<Given extends Value>(value: Given, { min, max }: Bounds): Given | number {
  if (!value) return value;
  const atMost = max == null ? value : Math.min(Number(value), Number(max));
  return min == null ? atMost : Math.max(Number(atMost), Number(min));
}

const isValue = (value: unknown): value is string | number =>
  typeof value === "number" || (typeof value === "string" && value !== "");

/** The "1" of "15" is below a least value of 10, and still has to stand there until the "5" comes. */
const isBeginning = (text: string | null, { min }: Bounds): boolean =>
  min != null && Number(text) > 0 && Number(text) < Number(min);

/** Keeps what is typed within its bounds. */
export function NumberInput(props: NumberInputProps) {
  const { min, max, meta, value, onChange, onBlur, ...rest } = props;
  const bounds = { min, max };
  const [shown, setShown] = useState<Value>(() =>
    meta?.initial && isValue(meta.initial) ? meta.initial : isValue(value) ? value : "",
  );
  // A form has the last word, unless it says the same as what stands here.
  const [drawn, setDrawn] = useState(props);
  if (drawn !== props) {
    setDrawn(props);
    const told = constrain(value, bounds);
    if (told !== undefined && told !== constrain(shown, bounds)) setShown(told);
  }
  const take = (text: string | null, isComplete: boolean): string | number | null => {
    const taken = constrain(text, bounds);
    setShown(isComplete || !isBeginning(text, bounds) ? taken : text);
    return taken;
  };
  return (
    <Input
      type="number"
      {...rest}
      // A number, so that the "1.0" on the way to "1.05" is not put right.
      value={shown ?? ""}
      onChange={(text) => onChange?.(take(text, false))}
      onBlur={(text = null) => onBlur?.(take(text, true))}
    />
  );
}
