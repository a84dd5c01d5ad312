/*
 * Keeps the typed text apart from the search that was begun: typing changes only the text, and
 * Enter turns it into the terms that callers receive.
 */
import { useCallback, useState } from "korvessa-vendor/react";
import type { ChangeEvent, KeyboardEvent } from "korvessa-vendor/react";

export type SearchTerms = Readonly<{
  searchBy?: readonly Readonly<{ value: string; field: string }>[];
  skip?: number;
}>;

/** What a search box needs, and the terms of the last search that was begun with Enter. */
export function useSearch({ field = "searchAll" }: Readonly<{ field?: string }> = {}) {
  const [text, setText] = useState("");
  const [searchTerms, setSearchTerms] = useState<SearchTerms>();
  const onSearchChange = useCallback(
    ({ target }: ChangeEvent<HTMLInputElement>) => setText(target.value),
    [],
  );
  const onSearchKeyDown = useCallback(
    ({ key }: KeyboardEvent) => {
      // An empty box begins nothing. With the default field, "ann" gives searchBy [{ value: "ann",
      // field: "searchAll" }] and skip 0, so a new search starts from the first result.
      if (key === "Enter" && text) setSearchTerms({ searchBy: [{ value: text, field }], skip: 0 });
    },
    [text, field],
  );
  const onSearchClear = useCallback(() => setSearchTerms({}), []);
  return { onSearchClear, onSearchChange, onSearchKeyDown, searchTerms };
}
