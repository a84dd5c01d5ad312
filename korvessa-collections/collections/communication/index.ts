export { default as CampaignRunLogs } from "korvessa-collections/collections/communication/campaign-run-logs";
export { default as CampaignRuns } from "korvessa-collections/collections/communication/campaign-runs";
export { default as Campaigns } from "korvessa-collections/collections/communication/campaigns";
export { default as ContentLayouts } from "korvessa-collections/collections/communication/content-layouts";
