import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByLabelSetId } from "korvessa-collections/param-builders/labels";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import mostUsedFirst from "./most-used-first";

/** The labels of a set. */
export default createQueryBuilder(
  combineParamBuilders(excludeRemoved, excludeIds, findByCommunityIdBuilder, findByLabelSetId),
  mostUsedFirst,
);
