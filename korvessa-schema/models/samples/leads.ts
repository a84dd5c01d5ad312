/*
 * Provides one example lead with its schema and an update that records a further interaction,
 * keyed by collection name.
 */
import { leadSchema } from "korvessa-schema/models/leads/lead";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * The counters agree with the list: one SCANNED interaction and scannedCount 1. The update keeps
 * that agreement by pushing a VISIT and setting visitsCount to 1 in a single modifier; $set writes
 * the absolute value rather than adding to the old one.
 */
export const leadsSamples: Samples = {
  [COLLECTIONS_NAMES.LEADS]: sample(
    leadSchema,
    {
      type: "ACTIVE",
      organizationId: ID,
      personId: ID,
      notes: [{ message: "Wants a price list", personId: OTHER_ID, ...STAMPS }],
      messages: [],
      interactions: [{ type: "SCANNED", personId: OTHER_ID, isOrganizationStaff: true, ...STAMPS }],
      scannedCount: 1,
      selfScannedCount: 0,
      requestsCount: 0,
      talkNowCount: 0,
      visitsCount: 0,
      clickCount: 0,
      videoViewsCount: 0,
      documentViewsCount: 0,
      assignedToCount: 0,
      communityId: ID,
      ...STAMPS,
    },
    { $push: { interactions: { type: "VISIT", ...STAMPS } }, $set: { visitsCount: 1, type: "ACTIVE" } },
  ),
};
