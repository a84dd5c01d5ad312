/*
 * Builds the query for people of one account by a list of ids. No options builder is passed, so
 * createQueryBuilder gets the params alone.
 */
import { excludeKorvessaAdmin } from "korvessa-collections/param-builders/people";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByAccountIdBuilder } from "korvessa-utilities/param-builders/find-by-account-id-builder";
import { findByIdsBuilder } from "korvessa-utilities/param-builders/find-by-ids-builder";

export default createQueryBuilder(
  combineParamBuilders(findByAccountIdBuilder, findByIdsBuilder(), excludeKorvessaAdmin()),
);
