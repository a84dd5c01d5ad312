import { hasText } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";
import { useState } from "korvessa-vendor/react";

/** The option that is being changed. What is typed meanwhile is its new text. */
type Editing = Readonly<{ id: string; option: PickerOption }>;

type Options = Readonly<{
  /** All that are known already, chosen or not. */
  known: readonly PickerOption[];
  allowNewOption: boolean;
  /** The caller may keep the search text. */
  searchFieldValue?: string | undefined;
  onSearchFieldChange?: ((text: string) => void) | undefined;
}>;

/** What is typed into a picker: a search, and with it the option that could be added or is being changed. */
export function useDraft({ known, allowNewOption, searchFieldValue, onSearchFieldChange }: Options) {
  const [ownSearch, setOwnSearch] = useState("");
  const [editing, setEditing] = useState<Editing>();
  const [color, setColor] = useState<string>();
  const [isColorPickerVisible, setIsColorPickerVisible] = useState(false);

  const search = searchFieldValue ?? ownSearch;
  const text = search.trim();
  const isNew = allowNewOption && !editing && text !== "" && !hasText(known, text);
  const optionToAdd: PickerOption | undefined =
    editing || isNew ? { ...editing?.option, value: text, color } : undefined;

  const type = (typed: string): void => {
    setOwnSearch(typed);
    if (typed !== search) onSearchFieldChange?.(typed);
  };
  return {
    search,
    text,
    editing,
    optionToAdd,
    type,
    /** Begins with an empty text, or with an option that is to be changed. */
    begin: (next?: Editing): void => {
      setEditing(next);
      setColor(next?.option.color ?? undefined);
      setIsColorPickerVisible(false);
      type(next?.option.value ?? "");
    },
    /** What the bar of colours needs. */
    colors: {
      isColorPickerVisible,
      onChangeColor: setColor,
      onRemoveColor: () => setColor(undefined),
      onTogglePicker: () => setIsColorPickerVisible(!isColorPickerVisible),
    },
  };
}

export type Draft = ReturnType<typeof useDraft>;
