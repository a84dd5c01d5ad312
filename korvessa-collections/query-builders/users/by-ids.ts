import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByIdsBuilder } from "korvessa-utilities/param-builders/find-by-ids-builder";
import { restrictedFields } from "./field-restrictions";

/** An empty list means all users of all accounts: no publication may pass one on. */
export default createQueryBuilder(findByIdsBuilder(), restrictedFields);
