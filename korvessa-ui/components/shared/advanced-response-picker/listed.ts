import { findOptions, idOf, indexOfId } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { Draft } from "korvessa-ui/components/shared/advanced-response-picker/use-draft";

export type ListedOption = PickerOption &
  Readonly<{ id: string; isUnselected: boolean; isFocused: boolean; isNew: boolean }>;

type Choice = Readonly<{
  options: readonly PickerOption[];
  selected: readonly PickerOption[];
  /** The place of the keyboard or the mouse in the list. */
  cursor: number | undefined;
}>;

/** What the open list shows: the option that could be added, and those that are found. One that is changed stands alone. */
export function listOptions(
  { search, editing, optionToAdd }: Pick<Draft, "search" | "editing" | "optionToAdd">,
  { options, selected, cursor }: Choice,
): ListedOption[] {
  const found = editing ? [] : findOptions(options, selected, search);
  return [...(optionToAdd ? [optionToAdd] : []), ...found].map((option, index) => {
    const isDraft = option === optionToAdd;
    return {
      ...option,
      id: isDraft ? (editing?.id ?? "") : idOf(option),
      isUnselected: isDraft ? !editing : indexOfId(selected, idOf(option)) < 0,
      isFocused: index === cursor,
      isNew: isDraft && !editing,
    };
  });
}
