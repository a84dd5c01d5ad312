import type { Search, SearchAnswer } from "korvessa-utilities/korvessa-statistics/search";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import type { CommunityFeature } from "korvessa-utilities/constants/community-features";
import {
  STATISTICS_COMPONENT_TYPES,
  STATISTICS_CONTEXT,
  STATISTICS_GROUP,
  STATISTICS_SOURCE,
  STATISTICS_SUB_CONTEXTS,
  STATISTICS_TYPES,
} from "korvessa-utilities/constants/statistics";
import { keysOf } from "korvessa-utilities/constants/table";
import { Fields } from "korvessa-utilities/schema";

const definitionSchema = schema({
  type: { type: String, allowedValues: keysOf(STATISTICS_TYPES) },
  context: { ...Fields.String(), allowedValues: keysOf(STATISTICS_CONTEXT) },
  subContext: { ...Fields.String(), allowedValues: keysOf(STATISTICS_SUB_CONTEXTS) },
  group: { type: String, allowedValues: keysOf(STATISTICS_GROUP) },
  title: String,
  totalTitle: Fields.String(),
  helpText: Fields.String(),
  icon: Fields.String(),
  componentType: { type: String, allowedValues: keysOf(STATISTICS_COMPONENT_TYPES) },
  source: { type: String, allowedValues: keysOf(STATISTICS_SOURCE) },
  chart: { ...Fields.Object(), blackbox: true },
  config: { ...Fields.Object(), blackbox: true },
});

/** What a figure is about. */
export type StatisticsFilter = Readonly<{
  communityId: string;
  startDate: Date;
  endDate: Date;
  /** Only what concerns this exhibitor. */
  organizationId?: string | undefined;
  /** Only what people with this label have done. */
  labelId?: string | undefined;
}>;

export type SearchOptions = Readonly<{ timeZone?: string | undefined }>;

type Described = Readonly<Omit<DocumentOf<typeof definitionSchema>, "source">> &
  Readonly<{
    /** Whether a community has use for the figure. Without it, each has. */
    enabled?: (community: Readonly<{ isSomeFeatureEnabled(feature: CommunityFeature): boolean }>) => boolean;
  }>;

/** A figure from the search index. Without an answer there is still a value. */
type SearchedFigure = Readonly<{
  source: typeof STATISTICS_SOURCE.ELASTIC_SEARCH;
  query: (filter: StatisticsFilter, options: SearchOptions) => Search;
  computeData: (answer: SearchAnswer | undefined, filter: StatisticsFilter) => unknown;
}>;

/** A figure that is read from the stored documents. */
type StoredFigure = Readonly<{
  source: typeof STATISTICS_SOURCE.MONGO_DB;
  query: (filter: StatisticsFilter) => unknown;
  computeData: (data: unknown) => unknown;
}>;

type Checks = Readonly<{ isElasticSearch(): boolean; isMongoDB(): boolean }>;

export type SearchedStatistic = Described & SearchedFigure & Checks;
export type StoredStatistic = Described & StoredFigure & Checks;
export type Statistic = SearchedStatistic | StoredStatistic;

/** Checks the definition of a figure, so that a wrong one is noticed when its module loads. */
export function createStatistic(definition: Described & SearchedFigure): SearchedStatistic;
export function createStatistic(definition: Described & StoredFigure): StoredStatistic;
export function createStatistic(definition: Described & (SearchedFigure | StoredFigure)): object {
  const { query, computeData, enabled: _enabled, ...described } = definition;
  if (typeof query !== "function") throw new Error("Every statistic must have a query function.");
  if (typeof computeData !== "function") throw new Error("Every statistic must have a computeData function.");
  definitionSchema.validate(described);
  return {
    ...definition,
    isElasticSearch: () => definition.source === STATISTICS_SOURCE.ELASTIC_SEARCH,
    isMongoDB: () => definition.source === STATISTICS_SOURCE.MONGO_DB,
  };
}
