/*
 * Selects the pages of a community that have a given system page type. A type that is not known is
 * expected to be refused, not to give an empty list.
 */
import findBySystemPageType from "korvessa-collections/param-builders/pages/find-by-system-page-type";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(combineParamBuilders(findByCommunityIdBuilder, findBySystemPageType));
