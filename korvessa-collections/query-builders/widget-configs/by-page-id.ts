/*
 * Finds the widgets of one page within a community, with no order or limit asked for.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByPageIdBuilder } from "korvessa-utilities/param-builders/find-by-page-id-builder";

export default createQueryBuilder(combineParamBuilders(findByCommunityIdBuilder, findByPageIdBuilder));
