import { findByRoute } from "korvessa-collections/param-builders/page-routes";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findBySiteIdsBuilder } from "korvessa-utilities/param-builders/find-by-site-ids-builder";

/** The page route of a requested address, on any of the sites. */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findBySiteIdsBuilder, findByRoute),
);
