import { adds } from "korvessa-ui/util/compose/composer";
import { useState } from "korvessa-vendor/react";

type Counts = Readonly<{ filterCount: number; totalCount: number }>;

/** A list keeps the counts that it has shown until the next ones have come: in between they read as 0. */
export const knownCounts = adds("knownCounts", ({ filterCount, totalCount }: Counts): Counts => {
  const [known, setKnown] = useState<Counts>({ filterCount, totalCount });
  const isNew = known.filterCount !== filterCount || known.totalCount !== totalCount;
  if (totalCount === 0 || !isNew) return known;
  setKnown({ filterCount, totalCount });
  return { filterCount, totalCount };
});
