/*
 * Finds the widgets of a community that use a given style setting, with no options added.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByStyleSettingIdBuilder } from "korvessa-utilities/param-builders/find-by-style-setting-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByStyleSettingIdBuilder),
);
