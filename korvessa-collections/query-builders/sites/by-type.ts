/*
 * Finds documents of one community by their type; without an options builder, it asks for no order
 * or limit.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";

export default createQueryBuilder(combineParamBuilders(findByCommunityIdBuilder, findByTypeBuilder));
