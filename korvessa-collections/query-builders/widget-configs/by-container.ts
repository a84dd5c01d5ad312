/*
 * Finds the widgets of one container within a community, with no options for order or limit.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByContainerIdBuilder } from "korvessa-utilities/param-builders/find-by-container-id-builder";

export default createQueryBuilder(combineParamBuilders(findByCommunityIdBuilder, findByContainerIdBuilder));
