import { excludeKeys } from "korvessa-collections/param-builders/exclude-keys";
import { includeKeys } from "korvessa-collections/param-builders/include-keys";
import {
  findByEnabledForZEMLO,
  findByHideOnDetails,
  findByIsDefault,
} from "korvessa-collections/param-builders/meetings/roles";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

/** All roles that one of the flags asks for. */
export default createQueryBuilder(
  combineParamBuilders(
    findByCommunityIdBuilder,
    findByIsDefault,
    findByEnabledForZEMLO,
    findByHideOnDetails,
    excludeKeys,
    includeKeys,
  ),
  sortBuilder(),
);
