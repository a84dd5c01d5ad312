/*
 * Finds users by account and email address together, and keeps the restricted fields, such as
 * credentials, out of the result.
 */
import findByAccountId from "korvessa-collections/param-builders/users/find-by-account-id";
import findByEmailAddress from "korvessa-collections/param-builders/users/find-by-email-address";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { restrictedFields } from "./field-restrictions";

export default createQueryBuilder(
  combineParamBuilders(findByAccountId, findByEmailAddress),
  restrictedFields,
);
