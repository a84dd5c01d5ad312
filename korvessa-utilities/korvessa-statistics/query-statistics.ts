/*
 * Computes the figures asked for and returns each with its definition. Figures from the search
 * index go out together in one request and get their answers back by position; the others are read
 * from the store one by one afterwards. A failing search is logged and its figures are computed
 * from no answer, while an unknown type or community ends the whole call.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type { Search, SearchAnswer } from "korvessa-utilities/korvessa-statistics/search";
import type {
  SearchedStatistic,
  Statistic,
  StatisticsFilter,
  StoredStatistic,
} from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { Statistics } from "korvessa-utilities/korvessa-statistics/statistics";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { Provided } from "korvessa-utilities/common/provided";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { STATISTICS_SOURCE, type StatisticsType } from "korvessa-utilities/constants/statistics";

/** All headers and bodies in one list, as the search engine wants them. */
export type Searches = Readonly<{ body: Search[number][]; communityId: string }>;

/** Answers several searches at once, in their order. */
export const multiSearch = new Provided<
  (searches: Searches) => Promise<Readonly<{ body: Readonly<{ responses: readonly SearchAnswer[] }> }>>
>("the search index");

export type StatisticResult = Statistic & Readonly<{ value: unknown }>;
export type StatisticsResult = Partial<Record<StatisticsType, StatisticResult>>;

const isSearched = (statistic: Statistic): statistic is SearchedStatistic =>
  statistic.source === STATISTICS_SOURCE.ELASTIC_SEARCH;

const isStored = (statistic: Statistic): statistic is StoredStatistic => !isSearched(statistic);

function find(type: StatisticsType): Statistic {
  // Asks for an own property, so that an inherited name such as `toString` is refused too.
  if (!Object.hasOwn(Statistics, type))
    throw new Error(`You must define the statistic (${type}) in the statistics`);
  return Statistics[type];
}

/** Without the search engine there are still answers from the store, so a failure is told and passed over. */
async function ask(searches: Searches): Promise<readonly (SearchAnswer | undefined)[]> {
  try {
    const { responses } = (await multiSearch.get()(searches)).body;
    // A refused search leaves `undefined` in its place; dropping it would shift later answers to
    // the wrong figures.
    return responses.map((answer) => {
      const error = memberOf(answer, "error");
      if (!error) return answer;
      _console.error("The search index refused a question:", error);
      return undefined;
    });
  } catch (error) {
    _console.error("The search index did not answer:", error);
    // With an empty list each lookup by index gives `undefined`, which the `computeData` of a
    // searched figure has to accept.
    return [];
  }
}

async function searchAll(
  statistics: readonly SearchedStatistic[],
  filter: StatisticsFilter,
  debug: boolean,
): Promise<StatisticResult[]> {
  // Without searched figures neither the community nor the index is asked.
  if (statistics.length === 0) return [];
  const { communityId } = filter;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId, {
    fields: { timeZone: 1 },
  });
  if (!community) throw new MethodError(NOT_FOUND_ERROR, "There is no such community");
  // Each search is a header and a body, so two figures make four entries, and `answers[1]` belongs
  // to the third and fourth.
  const body = statistics.flatMap(({ type, query }) => {
    const search = query(filter, { timeZone: community.timeZone });
    if (debug) _console.log(type, JSON.stringify(search, null, 2));
    return search;
  });
  const answers = await ask({ body, communityId });
  return statistics.map((statistic, index) => ({
    ...statistic,
    value: statistic.computeData(answers[index], filter),
  }));
}

/** Computes figures for one filter. Answers each with its definition, by its type. */
export async function queryStatistics(
  types: readonly StatisticsType[],
  filter: StatisticsFilter,
  { debug = false }: Readonly<{ debug?: boolean }> = {},
): Promise<StatisticsResult> {
  // All types are looked up first, so an unknown one throws before anything is searched.
  const statistics = types.map(find);
  const searched = await searchAll(statistics.filter(isSearched), filter, debug);
  // Nothing here catches an error, so a failing read from the store rejects the whole call.
  const stored = statistics
    .filter(isStored)
    .map((statistic) => ({ ...statistic, value: statistic.computeData(statistic.query(filter)) }));
  // A type given twice is computed twice but appears once.
  return Object.fromEntries([...searched, ...stored].map((result) => [result.type, result]));
}
