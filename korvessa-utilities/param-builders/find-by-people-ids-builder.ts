/*
 * Finds records whose `personId` is among the terms' `peopleIds`. The list is optional, but an
 * empty one finds no records.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByPeopleIdsSchema = idsSchema("peopleIds", { optional: true });
export const findByPeopleIdsConverter = holdsOneOf("peopleIds", "personId");

export const findByPeopleIdsBuilder = paramBuilder(findByPeopleIdsSchema, findByPeopleIdsConverter);
