/*
 * Selects the notifications of a recipient in a community, narrowed by type, removal and whether
 * they are read. One group of builders makes the selector and the other makes the options, so a
 * condition belongs in the first group and anything about order or paging in the second.
 */
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByReadBuilder } from "korvessa-utilities/param-builders/find-by-read-builder";
import { findByRecipientPersonIdBuilder } from "korvessa-utilities/param-builders/find-by-recipient-person-id-builder";
import { findByRemovedAtBuilder } from "korvessa-utilities/param-builders/find-by-removed-at-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

/**
 * The default order is by createdAt, not the default of the shared find options, so a later change
 * to a notification does not move it up the list. There is also no fields builder here, unlike in
 * those options.
 */
export const bySearch = createQueryBuilder(
  combineParamBuilders(
    findByCommunityIdBuilder,
    findByRecipientPersonIdBuilder,
    findByTypeBuilder,
    findByRemovedAtBuilder,
    findByReadBuilder,
  ),
  combineParamBuilders(
    sortBuilder({ defaults: [{ field: "createdAt", order: SORT_ORDER.DESCENDING }] }),
    limitBuilder,
    skipBuilder,
  ),
);
