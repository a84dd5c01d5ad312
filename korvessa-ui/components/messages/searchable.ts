import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import { useState } from "korvessa-vendor/react";
import type { ChangeEvent, KeyboardEvent } from "korvessa-vendor/react";

type Needed = Readonly<{
  onSearchByFields?: ((terms: readonly SearchTerm[]) => void) | undefined;
  onClearSearch?: (() => void) | undefined;
}>;

type Pressed = Pick<KeyboardEvent | globalThis.KeyboardEvent, "key" | "preventDefault">;

/** Searches for what was typed when Enter is pressed, not before. */
export const keyboardSearchable = () =>
  compose(
    adds("keyboardSearchable", ({ onSearchByFields, onClearSearch }: Needed) => {
      const [value, setValue] = useState("");
      return {
        onSearchChange: ({ target }: ChangeEvent<HTMLInputElement>): void => setValue(target.value),
        onSearchClear: (): void => onClearSearch?.(),
        onSearchKeyDown: (event: Pressed): void => {
          if (event.key !== "Enter" || !value) return;
          event.preventDefault();
          onSearchByFields?.([{ value, field: "searchAll" }]);
        },
      };
    }),
    withoutProps("onClearSearch"),
  );
