import { containsText } from "korvessa-platform/documents/folded-text";
import { textOf as memberText } from "korvessa-utilities/common/operation";
import type { ReactNode } from "korvessa-vendor/react";

export type SelectKey = string | number;

/** One choice. Further properties are there for those who filter. */
export type SelectEntry = Readonly<{
  key: SelectKey;
  text?: string | null | undefined;
  /** Shown where there is no text. */
  value?: unknown;
  disabled?: boolean;
}>;

export type SelectGroup = Readonly<{ key: SelectKey; title: string; children: readonly SelectEntry[] }>;

export type SelectOptions = readonly (SelectEntry | SelectGroup)[];

export type OptionRenderer = (text: string, key: SelectKey) => ReactNode;

const isGroup = (option: SelectEntry | SelectGroup): option is SelectGroup => "children" in option;

export const entriesOf = (options: SelectOptions): readonly SelectEntry[] =>
  options.flatMap((option) => (isGroup(option) ? option.children : [option]));

const textOf = ({ key, text, value }: SelectEntry): string =>
  text ?? (typeof value === "string" ? value : String(key));

/** Makes the filter that leaves those options that contain what is typed in one of their properties. */
export const containsTypedIn =
  (property: string) =>
  (typed: string, option: unknown): boolean =>
    containsText(memberText(option, property), typed);

export const containsTyped = containsTypedIn("text");

const withoutQuotes = (key: SelectKey): SelectKey =>
  typeof key === "string" ? key.replaceAll(/["']/g, "") : key;

/** The keys as the select holds and shows them, and the way back. */
export const keysFor = (options: SelectOptions, hideQuotes: boolean) => ({
  toShown: hideQuotes ? withoutQuotes : (key: SelectKey): SelectKey => key,
  toKey: (shown: SelectKey): SelectKey =>
    (hideQuotes && entriesOf(options).find(({ key }) => withoutQuotes(key) === shown)?.key) || shown,
});

/** The choices as the component kit takes them. */
export function toKitOptions(
  options: SelectOptions,
  render: OptionRenderer,
  toShown: (key: SelectKey) => SelectKey,
) {
  const toKitOption = (entry: SelectEntry) => {
    const text = textOf(entry);
    return { ...entry, text, title: text, value: toShown(entry.key), label: render(text, entry.key) };
  };
  return options.map((option) =>
    isGroup(option)
      ? {
          key: option.key,
          label: option.title,
          title: option.title,
          options: option.children.map(toKitOption),
        }
      : toKitOption(option),
  );
}
