import { idOf } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { KeyboardEvent } from "korvessa-vendor/react";

type Picker = Readonly<{
  searchFieldValue: string;
  isEditingOption: boolean;
  selectedOptions: readonly PickerOption[];
  availableOptions: readonly Readonly<{ id: string }>[];
  cursor: number | undefined;
  onSearch: (typed: string) => void;
  onToggleValue: (id: string) => void;
  onRemoveSelectedOption: (id: string) => void;
  onMove: (cursor: number | undefined) => void;
}>;

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** Who types a name wants that option: one that is chosen already stays, and the next that fits comes. */
function findTyped({ selectedOptions, isEditingOption, availableOptions }: Picker) {
  const chosen = new Set(isEditingOption ? [] : selectedOptions.map(idOf));
  return availableOptions.find(({ id }) => !chosen.has(id));
}

/** What keys do in the search: move through the list, choose from it, and take back the last choice. */
export const inputKeys =
  (picker: Picker) =>
  (event: KeyboardEvent): void => {
    const { searchFieldValue: search, availableOptions, cursor } = picker;
    const { length } = availableOptions;
    const step = STEPS[event.key];
    if (event.key === "Backspace" && search === "" && !picker.isEditingOption) {
      const last = picker.selectedOptions.at(-1);
      if (last) picker.onRemoveSelectedOption(idOf(last));
    }
    if (!step && event.key !== "Enter") return;
    // The form around must not take it for its own.
    event.preventDefault();
    if (step) {
      const from = cursor ?? (step > 0 ? -1 : length);
      return picker.onMove(length > 0 ? (from + step + length) % length : cursor);
    }
    if (cursor === undefined && search.trim() === "") return;
    const option = cursor === undefined ? findTyped(picker) : availableOptions[cursor];
    if (option) picker.onToggleValue(option.id);
    else picker.onSearch("");
  };
