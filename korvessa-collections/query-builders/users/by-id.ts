/*
 * Finds a user by id, with the restricted fields left out in both variants.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByAccountIdBuilder } from "korvessa-utilities/param-builders/find-by-account-id-builder";
import { findByIdBuilder } from "korvessa-utilities/param-builders/find-by-id-builder";
import { restrictedFields } from "./field-restrictions";

/**
 * Asks for no account, so it finds users of any account by id.
 */
export const byIdSupervisor = createQueryBuilder(findByIdBuilder, restrictedFields);

export default createQueryBuilder(
  combineParamBuilders(findByAccountIdBuilder, findByIdBuilder),
  restrictedFields,
);
