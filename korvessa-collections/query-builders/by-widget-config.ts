/*
 * Builds a query that needs both the community and the widget config id to match, and leaves order
 * and limit unset.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByWidgetConfigIdBuilder } from "korvessa-utilities/param-builders/find-by-widget-config-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByWidgetConfigIdBuilder),
);
