import type { BooleanTexts, FilterOption } from "korvessa-ui/components/shared/lists/attributes-helpers";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";

export type FilterChange = Readonly<{
  /** Null and the empty text end the filter. */
  value: unknown;
  displayValue?: string | null | undefined;
  /** The choice that was turned on or off. */
  targetValue?: string;
}>;

/** What each way to enter a filter is given. */
export type FilterInputProps = Readonly<{
  value?: unknown;
  onChange: (change: FilterChange) => void;
  options?: readonly FilterOption[] | BooleanTexts | null | undefined;
  filterLabel?: string | undefined;
  elemMatch?: SearchTerm["elemMatch"] | null | undefined;
  doClose: () => void;
  onItemClick?: () => void;
}>;

type Options = FilterInputProps["options"];

const isChoice = (options: Options): options is readonly FilterOption[] => Array.isArray(options);

/** The choices of a list; none where the options are the names of yes and no. */
export const choicesOf = (options: Options): readonly FilterOption[] => (isChoice(options) ? options : []);

export const booleanTextsOf = (options: Options): BooleanTexts =>
  options && !isChoice(options) ? options : {};
