/*
 * Lists sample documents for four communication collections and what each query should find among
 * them. Every entry pairs a collection with its module of query builders, documents keyed by a
 * short name, and finds that refer back to those names. `idOf` turns such a name into an id, so a
 * find by id must use the key of a document in the same entry.
 */
import * as campaignRunLogs from "korvessa-collections/query-builders/communication/campaign-run-logs";
import * as campaignRuns from "korvessa-collections/query-builders/communication/campaign-runs";
import * as campaigns from "korvessa-collections/query-builders/communication/campaigns";
import * as contentLayouts from "korvessa-collections/query-builders/communication/content-layouts";
import { type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * A find holds a query name, its terms and the expected document names, or false where the terms
 * must be refused, as when `campaignId` is absent. With `isRecurring: false` both once (`repeats`
 * is "None") and never (no schedule) are expected, while template stays out until `status` names
 * it. `isSystem: true` widens the result instead of filtering it: system joins the other three. A
 * find by id reaches system without that flag. Campaign runs come newest first, so last (day 2)
 * precedes first (day 1).
 */
export const communicationCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS,
    queries: campaigns,
    documents: {
      once: { status: "draft", isSystem: false, orderableStatus: 2, schedule: { repeats: "None" } },
      never: { status: "draft", isSystem: false, orderableStatus: 1, updatedAt: day(1) },
      daily: {
        status: "queued",
        isSystem: false,
        orderableStatus: 1,
        updatedAt: day(2),
        schedule: { repeats: "Daily" },
      },
      system: { status: "draft", isSystem: true, orderableStatus: 0 },
      template: { status: "template", isSystem: false, schedule: null },
    },
    finds: [
      ["community", {}, ["once", "never", "daily"]],
      ["community", { isSystem: true }, ["once", "never", "daily", "system"]],
      ["status", {}, ["once", "never", "daily", "system"]],
      ["status", { status: "template" }, ["template"]],
      ["recurring", { isRecurring: true }, ["daily"]],
      ["recurring", { isRecurring: false }, ["once", "never"]],
      ["recurring", { isRecurring: false, status: "template" }, ["template"]],
      ["recurring", {}, false],
      ["search", { sortBy: [{ field: "status", order: 1 }] }, ["daily", "never", "once"]],
      ["search", { skip: 1, limit: 1 }, ["never"]],
      ["id", { id: idOf("system") }, ["system"]],
      ["ids", { ids: [idOf("once"), idOf("template")] }, ["once", "template"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS,
    queries: campaignRuns,
    documents: {
      first: { campaignId: "a", updatedAt: day(1) },
      last: { campaignId: "b", updatedAt: day(2) },
    },
    finds: [
      ["community", {}, ["last", "first"]],
      ["campaignId", { campaignId: "a" }, ["first"]],
      ["campaignId", {}, false],
      ["id", { id: idOf("first") }, ["first"]],
      ["ids", { ids: [idOf("last")] }, ["last"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS,
    queries: campaignRunLogs,
    documents: { sent: { campaignRunId: "a" }, failed: { campaignRunId: "b" } },
    finds: [
      ["campaignRunId", { campaignRunId: "b" }, ["failed"]],
      ["campaignRunId", {}, false],
      ["id", { id: idOf("sent") }, ["sent"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS,
    queries: contentLayouts,
    documents: { plain: { updatedAt: day(1) }, rich: { updatedAt: day(2) } },
    finds: [
      ["community", { sortBy: [{ field: "updatedAt", order: 1 }] }, ["plain", "rich"]],
      ["id", { id: idOf("plain") }, ["plain"]],
      ["ids", { ids: [idOf("rich")] }, ["rich"]],
    ],
  },
];
