/*
 * Lists the results to expect from permission queries, built around fields that some documents
 * leave out.
 */
import * as permissions from "korvessa-collections/query-builders/permissions";
import { type QueryCases, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * systemAttribute: true also expects own, which lacks the field, while pages, with an explicit
 * false, drops out. when: "owner" replaces the default condition instead of widening it, so owner
 * comes back alone.
 */
export const permissionsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.PERMISSIONS,
    queries: permissions,
    documents: {
      builtIn: { group: "meetings", systemAttribute: true },
      own: { group: "meetings", when: null },
      pages: { group: "pages", systemAttribute: false },
      owner: { group: "meetings", when: "owner" },
    },
    finds: [
      ["community", {}, ["builtIn", "own", "pages"]],
      ["community", { group: "meetings" }, ["builtIn", "own"]],
      ["community", { when: "owner" }, ["owner"]],
      ["community", { systemAttribute: true }, ["builtIn", "own"]],
      ["community", { when: { $ne: "x" } }, false],
      ["id", { id: idOf("owner") }, ["owner"]],
      ["ids", { ids: [idOf("owner")] }, ["owner"]],
    ],
  },
];
