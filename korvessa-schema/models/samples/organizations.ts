/*
 * Provides example documents and updates for organizations, their profiles, their memberships and
 * their talk-now requests, keyed by collection name. The organization and its profile take their
 * descriptive fields from one shared object, so both tell the same story.
 */
import { organizationMembershipSchema } from "korvessa-schema/models/organizations/membership";
import organizationSchema from "korvessa-schema/models/organizations/organization";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
import { organizationTalkNowSchema } from "korvessa-schema/models/organizations/talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Spreading is shallow: name and description are copied into both documents, but membership
 * remains one object shared by the two. The normalizedName is written by hand and has to follow
 * name when that changes.
 */
const essentials = {
  name: "Acme",
  normalizedName: "acme",
  description: "<p>Anvils</p>",
  membership: { isVisible: true, externalId: "B-4" },
};

/**
 * "membership.isVisible" changes only that field and keeps externalId. The profile update moves
 * one from passivesCount to activesCount, 3 and 1 becoming 4 and 0, so the sum stays 4. $unset
 * ignores the value it is given, so the empty string next to locationId has no effect. declinedBy
 * does not exist yet, and $addToSet creates it as an array holding OTHER_ID.
 */
export const organizationsSamples: Samples = {
  [COLLECTIONS_NAMES.ORGANIZATIONS]: sample(
    organizationSchema,
    { qrCodeUrl: "https://files.example/code.png", filesIds: [ID], accountId: ID, ...essentials, ...STAMPS },
    { $set: { name: "Acme Ltd", "membership.isVisible": false } },
  ),
  [COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES]: sample(
    organizationProfileSchema,
    {
      organizationId: ID,
      enabledForTradeShow: true,
      activesCount: 3,
      passivesCount: 1,
      headerBanner: { url: "https://files.example/banner.png", filename: "banner.png" },
      picture: { url: "https://files.example/logo.png" },
      locationId: ID,
      labelsIds: [ID],
      communityId: ID,
      ...essentials,
      ...STAMPS,
    },
    { $set: { activesCount: 4, passivesCount: 0 }, $unset: { locationId: "" } },
  ),
  [COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS]: sample(
    organizationMembershipSchema,
    { organizationId: ID, personId: ID, communityId: ID, ...STAMPS },
    { $set: { updatedAt: STAMPS.updatedAt } },
  ),
  [COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW]: sample(
    organizationTalkNowSchema,
    {
      organizationId: ID,
      personId: ID,
      responderId: OTHER_ID,
      responderIds: [OTHER_ID],
      isDirectCall: true,
      communityId: ID,
      ...STAMPS,
    },
    { $set: { respondedAt: STAMPS.updatedAt, meetingId: ID }, $addToSet: { declinedBy: OTHER_ID } },
  ),
};
