import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import countsInvalidatable from "korvessa-schema/types/counts-invalidatable";
import { fileSchema } from "korvessa-schema/types/file";
import hasPicture from "korvessa-schema/types/has-picture";
import { communityOwned } from "korvessa-schema/types/helpers";
import labelable from "korvessa-schema/types/labelable";
import { flag } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import sampleData from "korvessa-schema/types/sample-data";
import { attributesSearchCache } from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { virtual } from "korvessa-schema/utils/custom";
import essentials from "./essentials";
import { membership } from "./organization";

/** For the organisation's staff, to whom the profile belongs. */
const leadsCount = { type: Number, optional: true, defaultValue: 0, min: 0, readers: "owner" } as const;

/** An organisation as one community sees it. */
const organizationProfileSchema = schema(
  {
    organizationId: Id,
    membership: { type: membership, defaultValue: {} },
    /** The booth by its id or its name, as forms and imports give it. */
    _locationIdOrName: { type: String, optional: true, ...virtual() },
    enabledForLeadRetrieval: flag,
    /** Takes part in the virtual trade show. */
    enabledForTradeShow: flag,
    /** Visitors may call one member of the staff directly. */
    enableTalkNowDirectCall: flag,
    activesCount: leadsCount,
    passivesCount: leadsCount,
    surveysIds: { type: Array, optional: true },
    "surveysIds.$": Id,
    headerBanner: { type: fileSchema, optional: true },
  },
  "everyone",
)
  .extend(essentials())
  .extend(hasPicture)
  .extend(hasMany("labels", { optional: true }))
  .extend(hasMany("roles", { optional: true }))
  .extend(hasOne("location", { optional: true }))
  .extend(labelable)
  .extend(sampleData)
  .extend(attributesSearchCache)
  .extend(timestamps)
  .extend(communityOwned())
  .extend(removable)
  .extend(countsInvalidatable);

export type OrganizationProfile = DocumentOf<typeof organizationProfileSchema>;

export default organizationProfileSchema;
