import { noteInterest } from "korvessa-api/api/leads/interest";
import { captureLog } from "korvessa-api/api/metrics/methods/collect-link-click";
import { belongsTo, isAdministrator, isStaffOf } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { SystemEventSchema, SystemEventType } from "korvessa-schema/models/system-events/system-event";
import { change, type DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { logMetrics } from "korvessa-utilities/common/logs/metrics";
import { omitNullAndUndefinedValues } from "korvessa-utilities/common/objects";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";
import { DeviceDetector } from "korvessa-vendor/ua-parser";

export const persistSystemEventMethodName = "statistics/statistics#persistEvent";

const argumentSchema = change(SystemEventSchema.omit("createdAt", "updatedAt"), {
  eventDate: { optional: true },
  communityId: { optional: true },
}).extend(scopedSchema.omit("communityId"));

/** In characters, all fields together. Such events are the most that an event stores, and nobody reads them one by one. */
const LARGEST = 50_000;

function describeDevice(userAgent: string): Fields {
  const { os, browser, device, cpu } = new DeviceDetector(userAgent).getResult();
  return omitNullAndUndefinedValues({
    os_name: os.name,
    os_version: os.version,
    os_platform: cpu.architecture,
    browser_name: browser.name,
    browser_version: browser.version,
    device_type: device.type,
    device_brand: device.vendor,
    device_model: device.model,
  });
}

/**
 * Stores what a member has done, for the statistics. Answers false when it does not count: administrators look after
 * an event, staff after its booth, and whoever comes from another account's events is nobody here.
 */
export const persistSystemEventMethod = new ValidatedMethod<
  DocumentOf<typeof argumentSchema>,
  boolean | null
>({
  name: persistSystemEventMethodName,
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  mixins: [scoped],
  run({ accountId: _accountId, siteId: _siteId, isStaff: _isStaff, ...given }) {
    const { isSimulation, accountId, personId, communityId, connection } = this;
    if (isSimulation) return null;
    if (JSON.stringify(given).length > LARGEST)
      throw new MethodError(INVALID_ERROR, "An event for the statistics cannot be that large");
    const { type, organizationId, userAgent } = given;
    if (!communityId || isAdministrator(personId, communityId)) return false;
    if (!belongsTo(accountId, personId)) return false;
    if (organizationId && isStaffOf(organizationId, personId, communityId)) return false;
    const event = {
      eventDate: new Date(),
      ...given,
      ...(userAgent && describeDevice(userAgent)),
      // Who did it and from where the client does not say.
      personEventId: personId,
      communityId,
      ip: connection?.clientAddress,
    };
    logMetrics(`Inserting system event of type: ${type}`);
    const isClick = type === SystemEventType.LINK_CLICK;
    if (isClick && captureLog(event) === false) return false;
    if (!isClick) getCollection(COLLECTIONS_NAMES.SYSTEM_EVENTS).insert(event);
    // A video is reported again and again while it plays: its first note tells the booth.
    if (isClick) noteInterest("CLICK", personId, event);
    // As in the booth's figures, documents count on its own page alone.
    if (type === SystemEventType.FILE_DOWNLOADED)
      noteInterest("DOCUMENT_VIEW", personId, { communityId, organizationId });
    return true;
  },
});
