/*
 * Selects the removed items of an account recorded after a given time. The limit is strict: an
 * item created exactly at that time is left out.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findAfterCreatedAtBuilder } from "korvessa-utilities/param-builders/find-after-created-at-builder";
import { findByAccountIdBuilder } from "korvessa-utilities/param-builders/find-by-account-id-builder";

export default createQueryBuilder(combineParamBuilders(findByAccountIdBuilder, findAfterCreatedAtBuilder));
