/*
 * Supplies a list with the handlers and the text for a search field. Typing only changes local
 * state; Enter turns that state into one search term for `onSearchByFields`, and clearing resets
 * it and tells the list.
 */
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import { textOf } from "korvessa-utilities/common/operation";
import { useState } from "korvessa-vendor/react";
import type { ChangeEvent, KeyboardEvent } from "korvessa-vendor/react";

type Needed = Readonly<{
  searchBy?: readonly unknown[] | undefined;
  onSearchByFields?: ((terms: readonly SearchTerm[]) => void) | undefined;
  onClearSearch?: (() => void) | undefined;
}>;

/**
 * Just what the handler uses, so that React's events and the native one made by a search button
 * both fit.
 */
type Pressed = Pick<KeyboardEvent | globalThis.KeyboardEvent, "key" | "preventDefault">;

/**
 * Searches for what was typed when Enter is pressed, not before. A list that comes back as it was left says by
 * `searchText` what it was searched for.
 */
export const keyboardSearchable = () =>
  compose(
    adds("keyboardSearchable", ({ searchBy, onSearchByFields, onClearSearch }: Needed) => {
      const searchText = textOf(searchBy?.[0], "value") ?? "";
      // `searchText` is only the starting value: a later change of `searchBy` does not replace
      // what is being typed.
      const [value, setValue] = useState(searchText);
      return {
        searchText,
        onSearchChange: ({ target }: ChangeEvent<HTMLInputElement>): void => setValue(target.value),
        onSearchClear: (): void => {
          setValue("");
          onClearSearch?.();
        },
        onSearchKeyDown: (event: Pressed): void => {
          // With an empty field Enter is left alone, its default action included.
          if (event.key !== "Enter" || !value) return;
          event.preventDefault();
          onSearchByFields?.([{ value, field: "searchAll" }]);
        },
      };
    }),
    withoutProps("onClearSearch"),
  );
