/*
 * Builds the lookup of a person by account id and user id together, with no options builder passed
 * along.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByAccountIdBuilder } from "korvessa-utilities/param-builders/find-by-account-id-builder";
import { findByUserIdBuilder } from "korvessa-utilities/param-builders/find-by-user-id-builder";

export default createQueryBuilder(combineParamBuilders(findByAccountIdBuilder, findByUserIdBuilder));
