import { BooleanFilter } from "korvessa-ui/components/shared/search-filter-sort/filters/boolean";
import type { FilterInputProps } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import { InputFilter } from "korvessa-ui/components/shared/search-filter-sort/filters/input";
import { ListFilter } from "korvessa-ui/components/shared/search-filter-sort/filters/list";
import { LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import type { ComponentType } from "korvessa-vendor/react";

const { BOOLEAN, DATE, LIST } = LIST_FILTER_TYPES;

/** How a filter is entered, by its type. All others are texts; of dates people ask whether there is one. */
export const ATTRIBUTES_FILTER_INPUTS: Readonly<Record<string, ComponentType<FilterInputProps>>> = {
  [BOOLEAN]: BooleanFilter,
  [DATE]: BooleanFilter,
  [LIST]: ListFilter,
};

export { BooleanFilter as Boolean, BooleanFilter as Date, InputFilter as Input, ListFilter as List };
