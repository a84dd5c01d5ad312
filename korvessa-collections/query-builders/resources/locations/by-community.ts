/*
 * Finds the managed locations of a community, narrowed by isReservable and by a time slot set when
 * the terms name them.
 */
import { excludeUnmanagedBuilder } from "korvessa-collections/param-builders/resources/locations/exclude-unmanaged-builder";
import { findByIsReservable } from "korvessa-collections/param-builders/resources/locations/find-by-is-reservable";
import { findByTimeSlotSetsIds } from "korvessa-collections/param-builders/resources/locations/find-by-time-slot-sets-ids";
import { optionsForFind } from "korvessa-collections/param-builders/resources/locations/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

/**
 * With matchingOnly a location needs the set in its own list: the morning set finds small but not
 * booth, which has no list.
 */
export default createQueryBuilder(
  combineParamBuilders(
    findByCommunityIdBuilder,
    findByIsReservable,
    findByTimeSlotSetsIds({ matchingOnly: true }),
    excludeUnmanagedBuilder,
  ),
  optionsForFind,
);
