/*
 * Builds the query for profiles with points, within a community and without the removed ones.
 * excludeKorvessaAdmin is queryable here, so admins stay out unless asked for: staff has 7 points
 * and is still not expected by default.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByIsVisible } from "korvessa-collections/param-builders/find-by-is-visible";
import findBySearchCache from "korvessa-collections/param-builders/find-by-search-cache-builder";
import { excludeKorvessaAdmin } from "korvessa-collections/param-builders/people";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * Takes no params, so the condition applies to each score query. $gt is strict: 5 and 9 points
 * pass, while bob's 0 does not, nor does a profile without points.
 */
const hasScored = () => ({ points: { $gt: 0 } });

/** The players of the community's game. */
export const byScore = createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    findByCommunityIdBuilder,
    searchByFieldBuilder,
    findBySearchCache,
    findByIsVisible,
    excludeKorvessaAdmin({ queryable: true }),
    hasScored,
  ),
  optionsForFind,
);
