/*
 * Builds the query that splits a community's campaigns into recurring and one-off ones.
 */
import findByIsRecurring from "korvessa-collections/param-builders/communication/find-by-is-recurring";
import findByIsSystem from "korvessa-collections/param-builders/communication/find-by-is-system";
import findByStatus from "korvessa-collections/param-builders/communication/find-by-status";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

/**
 * The "recurring" cases expect terms without `isRecurring` to be refused, and templates to come
 * back only when `status` asks for them.
 */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByIsRecurring, findByStatus, findByIsSystem),
);
