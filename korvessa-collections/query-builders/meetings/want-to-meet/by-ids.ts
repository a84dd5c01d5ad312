/*
 * Finds want-to-meet entries by ids alone, so entries of different communities can come back in
 * one result.
 */
import { optionsForFind } from "korvessa-collections/param-builders/meetings/want-to-meet/options-for-find";
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByIdsBuilder } from "korvessa-utilities/param-builders/find-by-ids-builder";

export default createQueryBuilder(findByIdsBuilder(), optionsForFind);
