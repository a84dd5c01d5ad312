import { Id, Integer, schema } from "korvessa-platform/schema/schema";
import countsInvalidatable from "korvessa-schema/types/counts-invalidatable";
import hasPicture from "korvessa-schema/types/has-picture";
import { communityOwned } from "korvessa-schema/types/helpers";
import labelable from "korvessa-schema/types/labelable";
import removable from "korvessa-schema/types/removable";
import sampleData from "korvessa-schema/types/sample-data";
import { attributesSearchCache } from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany } from "korvessa-schema/utils/associations";
import { virtual } from "korvessa-schema/utils/custom";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";
import essentials from "./essentials";
import membershipSchema from "./membership";

const count = { optional: true, defaultValue: 0, min: 0 } as const;

/** A person as one community sees them. */
const profileSchema = schema(
  {
    personId: Id,
    membership: { type: membershipSchema, defaultValue: {} },
    /** The picture's address in the system from which the person was imported. */
    importedImageUrl: { type: String, optional: true, readers: "administrators" },
    /** The push service's ids of the person's phones. */
    playerIds: { type: Array, optional: true, readers: "owner" },
    "playerIds.$": String,
    /**
     * Of phones on which the person has signed in for this event alone. They hear nothing of others that share its
     * app.
     */
    eventPlayerIds: { type: Array, optional: true, readers: "owner" },
    "eventPlayerIds.$": String,
    /** The person's page in an outside system. */
    externalProfileUrl: { type: String, optional: true, regEx: RegEx.Url },
    unreadNotificationsCount: { type: Integer, ...count, readers: "owner" },
    requestedPrivateMeetingCount: { type: Number, ...count, readers: "members" },
    /** The organisation whose booth the person staffs. */
    staffOrganizationId: { ...Id, optional: true },
    talkNowCallCount: { type: Number, optional: true, readers: "members" },
    /** Can be called there now. */
    isInBooth: { type: Boolean, optional: true, readers: "members" },
    /** A new profile's person is sent a campaign made of this template. */
    _templateId: { ...Id, optional: true, ...virtual() },
    /** Credits for continuing education. */
    ceuCredits: { type: Number, optional: true, readers: "owner" },
    /** Won in the community's game. */
    points: { type: Number, ...count, readers: "members" },
  },
  "everyone",
)
  .extend(essentials)
  .extend(labelable)
  .extend(hasPicture)
  .extend(hasMany("labels", { optional: true }))
  .extend(hasMany("roles", { optional: true }))
  // Whom somebody meets in private is nobody else's business. Others find people by meetings that they may read.
  .extend(hasMany("meetings", { optional: true, readers: "owner" }))
  .extend(sampleData)
  .extend(attributesSearchCache)
  .extend(timestamps)
  .extend(communityOwned())
  .extend(removable)
  .extend(countsInvalidatable);

export default profileSchema;
