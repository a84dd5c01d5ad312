import { publication } from "korvessa-api/publications/publication";
import { limitIn } from "korvessa-api/publications/terms";
import { ownCopies } from "korvessa-api/utils/access/received-campaigns";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import {
  getSentStateOfModalities,
  MODALITY_VALUES,
} from "korvessa-utilities/constants/communication/modality";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, COMMUNICATION_CAMPAIGN_RUNS, COMMUNICATION_CAMPAIGNS } =
  COLLECTIONS_NAMES;

/** Campaigns in a gallery that does not say how many it shows. */
const SHOWN_AT_FIRST = 5;

/** What the reader themselves was sent, with the campaign from which it came. */
publication("communication/campaignRunLogs#byCurrentPersonAndId", ({ viewer, terms, select }) => {
  const own = ownCopies(viewer);
  const _id = textOf(terms, "id");
  if (!own || !_id) return null;
  const log = select(COMMUNICATION_CAMPAIGN_RUN_LOGS, { ...own, _id });
  const run = select(COMMUNICATION_CAMPAIGN_RUNS, { _id: { $in: log.values("campaignRunId") } });
  return [log, run, select(COMMUNICATION_CAMPAIGNS, { _id: { $in: run.values("campaignId") } })];
});

/** The latest of what they were sent in one way. */
publication("communication/campaignRunLogs#byCurrentPersonAndModality", ({ viewer, terms, select }) => {
  const own = ownCopies(viewer);
  const modalities = MODALITY_VALUES.filter((modality) => modality === terms["modality"]);
  const limit = limitIn(terms, SHOWN_AT_FIRST);
  const selector = { ...own, ...getSentStateOfModalities(modalities, true) };
  return own && select(COMMUNICATION_CAMPAIGN_RUN_LOGS, selector, { sort: { completedAt: -1 }, limit });
});

/** The texts from which administrators make campaigns that are sent once. */
publication("communication/templates#nonRecurring", ({ find }) =>
  find(COMMUNICATION_CAMPAIGNS, "recurring", {
    isRecurring: false,
    isSystem: false,
    status: CAMPAIGN_STATUS.TEMPLATE,
  }),
);
