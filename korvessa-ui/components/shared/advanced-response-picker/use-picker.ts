import { inputKeys } from "korvessa-ui/components/shared/advanced-response-picker/input-keys";
import { listOptions } from "korvessa-ui/components/shared/advanced-response-picker/listed";
import {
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
import { useDraft } from "korvessa-ui/components/shared/advanced-response-picker/use-draft";
import type { Draft } from "korvessa-ui/components/shared/advanced-response-picker/use-draft";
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

/** The list, opened and closed, with the place of the keyboard in it. */
function useList(draft: Draft, disabled: boolean) {
  const inputWrapRef = useRef<HTMLDivElement>(null);
  const inputSearchRef = useRef<HTMLInputElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [cursor, setCursor] = useState<number>();
  const begin: Draft["begin"] = (next) => {
    draft.begin(next);
    setCursor(undefined);
  };
  const close = (): void => {
    begin();
    setIsOpen(false);
  };
  return {
    refs: { inputWrapRef, inputSearchRef },
    isOpen,
    cursor,
    setCursor,
    begin,
    close,
    /** The input goes with the list: the keyboard must not lose its place. */
    closeAndStay: (): void => {
      inputWrapRef.current?.focus();
      close();
    },
    show: (at?: number): void => {
      setCursor(at);
      setIsOpen(true);
    },
    open: (): void => {
      if (disabled) return;
      setIsOpen(true);
      // The input is drawn with the list.
      setTimeout(() => inputSearchRef.current?.focus(), 0);
    },
  };
}

type Choices = Readonly<{
  selectedOptions: readonly PickerOption[];
  /** The options that are offered, and those that are chosen. */
  known: readonly PickerOption[];
  draft: Draft;
  list: ReturnType<typeof useList>;
}>;

const isSame = (option: PickerOption, other: PickerOption | undefined): boolean =>
  option.value === other?.value && (option.color ?? undefined) === other?.color;

/** How options are chosen, taken away, added and changed. */
function changesOf(
  { onChange, allowNewOption = false, allowMultiple = true, disabled = false }: PickerProps,
  { selectedOptions, known, draft: { editing, optionToAdd, text }, list }: Choices,
) {
  /** One choice is all that there is to do where only one is allowed. */
  const choose = (next: readonly PickerOption[]): void => {
    onChange?.(next);
    if (allowMultiple) list.begin();
    else list.closeAndStay();
  };
  const withOption = (option: PickerOption) => (allowMultiple ? [...selectedOptions, option] : [option]);
  const add = (option: PickerOption): void => choose(withOption(option));
  const withDraft = (): readonly PickerOption[] => {
    if (!optionToAdd?.value) return selectedOptions;
    const option = { ...optionToAdd, isUpdated: true };
    return editing ? putOption(selectedOptions, option, editing.id) : withOption(option);
  };
  const onAddOption = (): void => {
    if (optionToAdd?.value) choose(withDraft());
  };
  /** The choice with what was typed and not added. Part of an option's name was only a search. */
  const takeTyped = (): readonly PickerOption[] => {
    if (editing && isSame(editing.option, optionToAdd)) return selectedOptions;
    if (optionToAdd) return withDraft();
    const meant = text && known.find((option) => hasText([option], text));
    return meant && indexOfId(selectedOptions, idOf(meant)) < 0 ? withOption(meant) : selectedOptions;
  };
  const onRemoveSelectedOption = (id: string): void =>
    onChange?.(selectedOptions.filter((option) => idOf(option) !== id));
  const onToggleValue = (id: string): void => {
    const option = editing ? undefined : known[indexOfId(known, id)];
    if (!option) onAddOption();
    else if (indexOfId(selectedOptions, id) >= 0) onRemoveSelectedOption(id);
    else add(option);
  };
  const onEditOption = (id: string): void => {
    const option = selectedOptions[indexOfId(selectedOptions, id)];
    if (!allowNewOption || disabled || !option) return;
    list.begin({ id, option });
    list.open();
  };
  return { onAddOption, takeTyped, onRemoveSelectedOption, onToggleValue, onEditOption };
}

/** How the picker behaves. Its field and its list only draw what they get from here. */
export function usePicker(props: PickerProps) {
  const { options = [], onChange, onBlur } = props;
  const { allowNewOption = false, allowMultiple = true, disabled = false } = props;
  const rootRef = useRef<HTMLDivElement>(null);
  const selectedOptions = toOptions(props.value);
  const known = [...options, ...selectedOptions];
  const draft = useDraft({ ...props, allowNewOption, known });
  const list = useList(draft, disabled);
  const { search, editing, optionToAdd } = draft;
  const { isOpen, cursor } = list;
  const availableOptions = listOptions(draft, { options, selected: selectedOptions, cursor });
  const { takeTyped, ...changes } = changesOf(props, { selectedOptions, known, draft, list });
  const keepTyped = (): readonly PickerOption[] => {
    const kept = takeTyped();
    if (kept !== selectedOptions) onChange?.(kept);
    return kept;
  };
  useLeaving(rootRef, isOpen, () => {
    const kept = keepTyped();
    list.close();
    onBlur?.(kept);
  });

  const picker = {
    ...list.refs,
    ...draft.colors,
    rootRef,
    selectedOptions,
    availableOptions,
    optionToAdd,
    searchFieldValue: search,
    cursor,
    isDropDownVisible: isOpen && !disabled,
    isInputSearchVisible: isOpen || selectedOptions.length === 0,
    isLargeSelectedOptions: allowNewOption,
    isPositionControlsVisible: allowMultiple && !disabled && selectedOptions.length > 1,
    isRemoveActionVisible: !disabled,
    isShowMultiple: allowMultiple,
    isControlsVisible: optionToAdd !== undefined,
    isEditingOption: editing !== undefined,
    onSearch: (typed: string): void => {
      draft.type(typed);
      list.show();
    },
    onFocus: () => list.show(cursor),
    onInputExpand: list.open,
    onInputCollapse: (): void => {
      keepTyped();
      list.closeAndStay();
    },
    onPositionChange: (id: string, to: number) => onChange?.(moveOption(selectedOptions, id, to)),
    ...changes,
    onCancelAddOption: () => list.begin(),
    onDropdownItemMouseOver: list.setCursor,
    /** Escape closes the list, wherever in it the member is, and not what is around the picker. */
    onKeyDown: (event: KeyboardEvent): void => {
      // On to the next field: the colours are for one that is changed.
      const isTyping = event.target === list.refs.inputSearchRef.current && optionToAdd && !editing;
      if (event.key === "Tab" && isTyping) {
        keepTyped();
        list.begin();
      }
      if (event.key !== "Escape" || !isOpen) return;
      event.stopPropagation();
      list.closeAndStay();
    },
  };
  return { ...picker, onInputKeyDown: inputKeys({ ...picker, onMove: list.show }) };
}

export type Picker = ReturnType<typeof usePicker>;
