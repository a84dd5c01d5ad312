/*
 * Builds the search for locations, where the conditions of all builders must hold together. The
 * community is fixed, while the other terms narrow the result when they are given: the hours, a
 * time slot set, organizations, the capacity and the typed text. Locations that set no such limit
 * mostly pass, so a search for 5 places also finds rooms without a capacity.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByCapacity } from "korvessa-collections/param-builders/find-by-capacity";
import findByIsMapped from "korvessa-collections/param-builders/find-by-is-mapped";
import { findByIsNotBooked } from "korvessa-collections/param-builders/find-by-is-not-booked-builder";
import { findByOrganizationsIdsBuilder } from "korvessa-collections/param-builders/find-by-organizations-ids-builder";
import findBySearchCache from "korvessa-collections/param-builders/find-by-search-cache-builder";
import { findByIsReservable } from "korvessa-collections/param-builders/resources/locations/find-by-is-reservable";
import { findByTimeSlotSetsIds } from "korvessa-collections/param-builders/resources/locations/find-by-time-slot-sets-ids";
import optionsByStart from "korvessa-collections/query-builders/options-by-start";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * The options are exported under a name of their own as well, so that they can be had without the
 * selector.
 */
export { optionsByStart as optionsBuilder };

/** Rooms that are free, open and large enough, as far as the terms ask for it. */
export default createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    searchByFieldBuilder,
    findByCommunityIdBuilder,
    findByIsMapped,
    findByIsNotBooked(),
    findByTimeSlotSetsIds(),
    findByOrganizationsIdsBuilder,
    findByIsReservable,
    findByCapacity({ key: "capacity" }),
    findBySearchCache,
  ),
  optionsByStart,
);
