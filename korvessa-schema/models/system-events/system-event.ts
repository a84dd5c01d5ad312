import { schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { list } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { SystemEventType } from "korvessa-utilities/constants/system-events";
import { keysOf } from "korvessa-utilities/constants/table";
import { Fields } from "korvessa-utilities/schema";

export { SystemEventType };

const id = Fields.Id();
const flag = Fields.Boolean();
const text = Fields.String();

/** The page on which an event happened. */
export const PageData = {
  page_title: text,
  page_url: text,
  page_path: text,
  page_hash: text,
  page_search: text,
  page_width: Fields.Number(),
  page_height: Fields.Number(),
  page_referrer: text,
  /** The record that the page shows. */
  page_entityId: id,
  page_id: id,
  page_systemType: text,
  /** What the route's pattern has left over. */
  splat: text,
} as const;

/** Something that a member did and that the statistics count. */
export const SystemEventSchema = schema(
  {
    type: { type: String, allowedValues: keysOf(SystemEventType) },
    eventDate: Date,
    /** Of a watched video the seconds. */
    value: { type: Number, optional: true, defaultValue: 0, min: 0 },
    values: list,
    "values.$": Fields.Any(),
    ip: { ...text, readers: "nobody" },
    fileId: id,
    fileName: text,
    isVideo: flag,
    browser_name: text,
    browser_version: text,
    device_type: text,
    device_brand: text,
    device_model: text,
    os_name: text,
    os_version: text,
    os_platform: text,
    ...PageData,
    meetingId: id,
    organizationIds: list,
    "organizationIds.$": Fields.Id({ optional: false }),
    /** On whose page or at whose booth it happened. */
    organizationId: id,
    /** Who did it. */
    personEventId: id,
    /** Whom it concerns. */
    personId: id,
    /** Whether the person works for that organisation. */
    isStaff: flag,
    labelIds: list,
    "labelIds.$": Fields.Id({ optional: false }),
    location_country: text,
    location_city: text,
    /** Latitude and longitude. */
    location_ll: list,
    "location_ll.$": Number,
    link_name: text,
    link_url: Fields.URL(),
    userAgent: text,
  },
  "administrators",
)
  .extend(communityOwned())
  .extend(timestamps);
