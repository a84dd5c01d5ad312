/*
 * Finds the widgets of a community by their types, on one page or on all.
 */
import findByWidgetTypes from "korvessa-collections/param-builders/widget-configs/find-by-widget-types-builder";
import findByPageId from "korvessa-collections/param-builders/find-by-page-id-builder";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

/**
 * The page is optional: without it, widgets of these types are found throughout the community.
 */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByPageId({ optional: true }), findByWidgetTypes()),
  optionsForFind,
);
