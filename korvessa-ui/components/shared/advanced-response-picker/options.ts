import { containsText, foldedText } from "korvessa-platform/documents/folded-text";

/** One of the things to choose from, for instance a label. */
export type PickerOption = Readonly<{
  /** Absent for an option that has only just been typed. */
  key?: string | undefined;
  /** The text that is shown. */
  value?: string | undefined;
  color?: string | null | undefined;
  /** It was added or changed here, and is not stored yet. */
  isUpdated?: boolean | undefined;
}>;

export type PickerValue = PickerOption | readonly PickerOption[] | null | undefined | "";

const isList = (value: PickerValue): value is readonly PickerOption[] => Array.isArray(value);

export function toOptions(value: PickerValue): readonly PickerOption[] {
  if (!value) return [];
  return isList(value) ? value : [value];
}

/** New options have no key yet, and no two of them have the same text. */
export const idOf = ({ key, value }: PickerOption): string => key ?? `new ${value}`;

export const indexOfId = (options: readonly PickerOption[], id: string): number =>
  options.findIndex((option) => idOf(option) === id);

export const hasText = (options: readonly PickerOption[], text: string): boolean =>
  options.some(({ value }) => foldedText(value?.trim() ?? "") === foldedText(text.trim()));

/** What the list offers: the known options, and those that were chosen without being known. */
export function findOptions(
  options: readonly PickerOption[],
  selected: readonly PickerOption[],
  search: string,
): PickerOption[] {
  // What was changed here stands for the option as it is stored.
  const known = options.map((option) => selected[indexOfId(selected, idOf(option))] ?? option);
  const others = selected.filter((option) => indexOfId(options, idOf(option)) < 0);
  return [...others, ...known].filter(({ value }) => containsText(value, search));
}

export function moveOption(options: readonly PickerOption[], id: string, to: number): PickerOption[] {
  const moved = options.filter((option) => idOf(option) === id);
  const others = options.filter((option) => idOf(option) !== id);
  return others.toSpliced(Math.max(0, to), 0, ...moved);
}

/** With the option in the place of the one that has its id, else at the end. */
export function putOption(
  options: readonly PickerOption[],
  option: PickerOption,
  id = idOf(option),
): PickerOption[] {
  const index = indexOfId(options, id);
  return index < 0 ? [...options, option] : options.with(index, option);
}
