import { useCommunity } from "korvessa-ui/hooks/use-community";
import { STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";
import type { StatisticsType } from "korvessa-utilities/constants/statistics";
import { call } from "korvessa-utilities/lib/ddp/call";
import { debounce } from "korvessa-vendor/lodash";
import { useMemo, useState } from "korvessa-vendor/react";

const WAIT = 300;

const NONE: readonly StatisticsType[] = [];

type Query = Readonly<{ types: readonly string[]; communityId: string | undefined }>;

/** The figures, and the filter that they were fetched by. */
type Figures = Readonly<{ result: unknown; filter?: object }>;

/** Answers what fetches figures by a filter. An answer that comes after that to a later filter is left out. */
function fetchBy(
  { types, communityId }: Query,
  setLoading: (isLoading: boolean) => void,
  setFigures: (figures: Figures) => void,
) {
  let last: object | undefined;
  return debounce((filter: object) => {
    last = filter;
    setLoading(true);
    const answer = (_error: unknown, result: unknown): void => {
      if (filter !== last) return;
      setFigures({ result, filter });
      setLoading(false);
    };
    const query = { types, filter: { communityId, ...filter } };
    call("statistics/statistics#query", query, answer, undefined, { isRead: true });
  }, WAIT);
}

/** Fetches the figures of a dashboard. Of several filters in quick succession the last one counts. */
export function useStatistics({ types = NONE }: Readonly<{ types?: readonly StatisticsType[] }> = {}) {
  if (types.length === 0) throw new Error("You must inform at least one statistic");
  const unknown = types.filter((type) => !Object.hasOwn(STATISTICS_TYPES, type));
  if (unknown.length > 0) throw new Error(`Types (${unknown.join(",")}) not defined in statistics-types`);

  const [figures, setFigures] = useState<Figures>({ result: {} });
  const [loading, setLoading] = useState(false);
  const communityId = useCommunity()?._id;
  const listed = types.join();
  const fetch = useMemo(
    () => fetchBy({ types: listed.split(","), communityId }, setLoading, setFigures),
    [listed, communityId],
  );
  return { ...figures, loading, fetch };
}
