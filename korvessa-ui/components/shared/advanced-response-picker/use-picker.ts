import {
  findOptions,
  hasText,
  idOf,
  indexOfId,
  moveOption,
  putOption,
  toOptions,
} from "korvessa-ui/components/shared/advanced-response-picker/options";
import type {
  PickerOption,
  PickerValue,
} from "korvessa-ui/components/shared/advanced-response-picker/options";
import { useLeaving } from "korvessa-ui/components/shared/advanced-response-picker/use-leaving";
import { useRef, useState } from "korvessa-vendor/react";
import type { KeyboardEvent } from "korvessa-vendor/react";

export type PickerProps = Readonly<{
  value?: PickerValue;
  options?: readonly PickerOption[] | undefined;
  /** Gets the new choice, in its order. */
  onChange?: ((value: readonly PickerOption[]) => void) | undefined;
  /** Called when the member has finished. */
  onBlur?: ((value: readonly PickerOption[]) => void) | undefined;
  /** Members may add options, and change those that they have chosen. */
  allowNewOption?: boolean | undefined;
  allowMultiple?: boolean | undefined;
  /** The caller may keep the search text, to look for options themselves. */
  searchFieldValue?: string | undefined;
  onSearchFieldChange?: ((text: string) => void) | undefined;
  disabled?: boolean | undefined;
}>;

export type ListedOption = PickerOption &
  Readonly<{ id: string; isUnselected: boolean; isFocused: boolean; isNew: boolean }>;

/** The option that is being changed. What is typed meanwhile is its new text. */
type Editing = Readonly<{ id: string; option: PickerOption }>;

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** How the picker behaves. Its field and its list only draw what they get from here. */
export function usePicker({
  value,
  options = [],
  onChange,
  onBlur,
  allowNewOption = false,
  allowMultiple = true,
  searchFieldValue,
  onSearchFieldChange,
  disabled = false,
}: PickerProps) {
  const rootRef = useRef<HTMLDivElement>(null);
  const inputWrapRef = useRef<HTMLDivElement>(null);
  const inputSearchRef = useRef<HTMLInputElement>(null);
  const [isDropDownVisible, setIsDropDownVisible] = useState(false);
  const [ownSearch, setOwnSearch] = useState("");
  const [cursor, setCursor] = useState<number>();
  const [editing, setEditing] = useState<Editing>();
  const [color, setColor] = useState<string>();
  const [isColorPickerVisible, setIsColorPickerVisible] = useState(false);

  const search = searchFieldValue ?? ownSearch;
  const text = search.trim();
  const selectedOptions = toOptions(value);
  const isNew = allowNewOption && !editing && text !== "" && !hasText([...options, ...selectedOptions], text);
  const optionToAdd: PickerOption | undefined =
    editing || isNew ? { ...editing?.option, value: text, color } : undefined;
  const offered = editing ? [] : findOptions(options, selectedOptions, search);
  const availableOptions = [...(optionToAdd ? [optionToAdd] : []), ...offered].map(
    (option, index): ListedOption => ({
      ...option,
      id: option === optionToAdd ? (editing?.id ?? "") : idOf(option),
      isUnselected: option === optionToAdd ? !editing : indexOfId(selectedOptions, idOf(option)) < 0,
      isFocused: index === cursor,
      isNew: option === optionToAdd && !editing,
    }),
  );

  const reset = (next?: Editing): void => {
    const typed = next?.option.value ?? "";
    setEditing(next);
    setColor(next?.option.color ?? undefined);
    setIsColorPickerVisible(false);
    setCursor(undefined);
    setOwnSearch(typed);
    if (typed !== search) onSearchFieldChange?.(typed);
  };
  const open = (): void => {
    if (disabled) return;
    setIsDropDownVisible(true);
    // The input is drawn with the list.
    setTimeout(() => inputSearchRef.current?.focus(), 0);
  };
  const close = (): void => {
    reset();
    setIsDropDownVisible(false);
  };
  /** The input goes with the list: the keyboard must not lose its place. */
  const closeAndStay = (): void => {
    inputWrapRef.current?.focus();
    close();
  };
  const onSearch = (typed: string): void => {
    setOwnSearch(typed);
    onSearchFieldChange?.(typed);
    setCursor(undefined);
    setIsDropDownVisible(true);
  };
  /** One choice is all that there is to do where only one is allowed. */
  const choose = (next: readonly PickerOption[]): void => {
    onChange?.(next);
    if (allowMultiple) reset();
    else closeAndStay();
  };
  const onAddOption = (): void => {
    if (!optionToAdd || text === "") return;
    const option = { ...optionToAdd, isUpdated: true };
    if (editing) choose(putOption(selectedOptions, option, editing.id));
    else choose(allowMultiple ? [...selectedOptions, option] : [option]);
  };
  const onRemoveSelectedOption = (id: string): void =>
    onChange?.(selectedOptions.filter((option) => idOf(option) !== id));
  const onToggleValue = (id: string): void => {
    const known = offered.find((option) => idOf(option) === id);
    if (!known) onAddOption();
    else if (indexOfId(selectedOptions, id) >= 0) onRemoveSelectedOption(id);
    else choose(allowMultiple ? [...selectedOptions, known] : [known]);
  };
  const onEditOption = (id: string): void => {
    const option = selectedOptions[indexOfId(selectedOptions, id)];
    if (allowNewOption && !disabled && option) {
      reset({ id, option });
      open();
    }
  };
  const moveCursor = (step: number): void => {
    const { length } = availableOptions;
    setIsDropDownVisible(true);
    if (length > 0) setCursor(((cursor ?? (step > 0 ? -1 : length)) + step + length) % length);
  };
  const onInputKeyDown = (event: KeyboardEvent): void => {
    const step = STEPS[event.key];
    if (step) {
      event.preventDefault();
      moveCursor(step);
    } else if (event.key === "Enter") {
      // The form around must not take it for its own.
      event.preventDefault();
      const chosen = availableOptions[cursor ?? (text === "" ? -1 : 0)];
      if (chosen) onToggleValue(chosen.id);
    } else if (event.key === "Backspace" && search === "" && !editing) {
      const last = selectedOptions.at(-1);
      if (last) onRemoveSelectedOption(idOf(last));
    }
  };

  useLeaving(rootRef, isDropDownVisible, () => {
    close();
    onBlur?.(selectedOptions);
  });

  return {
    rootRef,
    inputWrapRef,
    inputSearchRef,
    selectedOptions,
    availableOptions,
    optionToAdd,
    searchFieldValue: search,
    cursor,
    isDropDownVisible: isDropDownVisible && !disabled,
    isInputSearchVisible: isDropDownVisible || selectedOptions.length === 0,
    isLargeSelectedOptions: allowNewOption,
    isPositionControlsVisible: allowMultiple && !disabled && selectedOptions.length > 1,
    isRemoveActionVisible: !disabled,
    isShowMultiple: allowMultiple,
    isControlsVisible: optionToAdd !== undefined,
    isColorPickerVisible,
    isEditingOption: editing !== undefined,
    onSearch,
    onFocus: () => setIsDropDownVisible(true),
    onInputExpand: open,
    onInputCollapse: closeAndStay,
    onInputKeyDown,
    /** Escape closes the list, wherever in it the member is, and not what is around the picker. */
    onKeyDown: (event: KeyboardEvent): void => {
      if (event.key !== "Escape" || !isDropDownVisible) return;
      event.stopPropagation();
      closeAndStay();
    },
    onPositionChange: (id: string, to: number) => onChange?.(moveOption(selectedOptions, id, to)),
    onRemoveSelectedOption,
    onEditOption,
    onToggleValue,
    onAddOption,
    onCancelAddOption: () => reset(),
    onChangeColor: setColor,
    onRemoveColor: () => setColor(undefined),
    onTogglePicker: () => setIsColorPickerVisible(!isColorPickerVisible),
    onDropdownItemMouseOver: setCursor,
  };
}

export type Picker = ReturnType<typeof usePicker>;
