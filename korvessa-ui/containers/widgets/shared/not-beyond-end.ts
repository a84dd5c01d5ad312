import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import { adds } from "korvessa-ui/util/compose/composer";
import { useEffect } from "korvessa-vendor/react";

type Listed = Pick<TableHandlers, "onSkip"> &
  Readonly<{
    profiles: readonly unknown[];
    filterCount: number;
    isLoading?: boolean | undefined;
    skip?: number | undefined;
  }>;

/** A list that has become shorter begins anew for those whose address names a place beyond its end. */
export const notBeyondEnd = adds("notBeyondEnd", (props: Listed) => {
  const { profiles, filterCount, isLoading = false, skip = 0, onSkip } = props;
  const isBeyond = !isLoading && profiles.length === 0 && filterCount > 0 && skip >= filterCount;
  useEffect(() => {
    if (isBeyond) onSkip(0);
  }, [isBeyond, onSkip]);
  return { isLoading: isLoading || isBeyond };
});
