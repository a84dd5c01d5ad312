export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byCampaignRunId } from "./by-campaign-run-id";
