/*
 * Finds the sites of one community, with the options that put the oldest first.
 */
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import oldestFirst from "korvessa-collections/query-builders/options-oldest-first";

export default createQueryBuilder(findByCommunityIdBuilder, oldestFirst);
