/** A choice of a fixed list. A text is its name and its value at once. */
export type ChoiceOption =
  | string
  | number
  | Readonly<{ name?: string | null | undefined; value?: string | number | null | undefined }>;

export type Choice = Readonly<{ name: string; value: string | number }>;

export function toChoice(option: ChoiceOption): Choice {
  if (typeof option !== "object") return { name: String(option), value: option };
  const value = option.value ?? option.name ?? "";
  return { name: option.name || String(value), value };
}
