/*
 * Selects the metrics of a community by type and by scope, with the shared order, page and fields.
 * The type can be left out: asking for the scope "lobby" alone finds the metric that has lobby
 * among its scopedData.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByScopeBuilder } from "korvessa-utilities/param-builders/find-by-metric-scope-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";

export const bySearch = createQueryBuilder(
  combineParamBuilders(findByTypeBuilder, findByCommunityIdBuilder, findByScopeBuilder),
  optionsForFind,
);
