import {
  HOOK_ACTION_TYPES,
  type ReportedWrite,
  scheduleWebhooksWith,
} from "korvessa-collections/collections/helpers/webhooks";
import type Community from "korvessa-collections/models/communities/community";
import { type Integration, INTEGRATIONS } from "korvessa-importer/constants/integrations";
import { findCollection, getCollection } from "korvessa-platform/collection/registry";
import type { NewDocument } from "korvessa-platform/collection/collection";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { keysOf, valuesOf } from "korvessa-utilities/constants/table";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

export { HOOK_ACTION_TYPES };

type Name = keyof typeof INTEGRATIONS;

/**
 * Members' mails go before it. Again after 10, 20 and 40 minutes: a system that is looked after is away for longer than a
 * moment.
 */
const OPTIONS = {
  priority: "low",
  retry: { retries: 3, wait: 10 * 60_000, backoff: "exponential" },
} as const;

const fields = Object.fromEntries(
  [...valuesOf(INTEGRATION_FIELDS), "dataFeedIntegrations"].map((field): [string, 1] => [field, 1]),
);

/** Several customers' integrations keep their connection in the same field, which then names the one that it is for. */
function isConnectedTo({ slug }: Integration, connection: unknown): boolean {
  const connector = memberOf(connection, "connectorName");
  return connector === undefined || connector === slug;
}

/** The outside systems that the community wants to hear of changes, in its order. */
function findListeners(community: Community): readonly (readonly [Name, Integration])[] {
  return (community.dataFeedIntegrations ?? []).flatMap((key) => {
    const name = keysOf(INTEGRATIONS).find((each) => INTEGRATIONS[each]?.key === key);
    const integration = name && INTEGRATIONS[name];
    const connection = name && community[INTEGRATION_FIELDS[name]];
    const isHeard = memberOf(connection, "isWebhookEnabled") === true;
    return integration && isHeard && isConnectedTo(integration, connection) ? [[name, integration]] : [];
  });
}

const { COMMUNITIES, MEETINGS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** Who was in a meeting may have left the event by then, and the job finds neither them nor their meeting any more. */
function withOutsideIds<Written extends NewDocument>(membership: Written): Written {
  const { communityId, personId, meetingId } = membership;
  if (typeof personId !== "string" || typeof meetingId !== "string") return membership;
  const person = getCollection(PEOPLE_PROFILES).findOne({ personId, communityId })?.membership?.externalId;
  const meeting = getCollection(MEETINGS).findOne({ _id: meetingId, communityId })?.externalId;
  return { ...membership, outsideIds: { person, meeting } };
}

/** Queues a job for each outside system that wants to hear of a write. */
export function scheduleHook({ previousDocument, modifier, ...write }: ReportedWrite): void {
  if (modifier?.$set?.["removedAt"]) return;
  const { communityId, collectionName, hookActionType, document, removedItems } = write;
  const community = getCollection(COMMUNITIES).findOne(communityId, { fields });
  for (const [integration, { hookActions }] of community ? findListeners(community) : []) {
    const action = hookActions?.[collectionName ?? ""]?.[hookActionType];
    if (!action || (action.should && !action.should({ document, previousDocument, modifier }))) continue;
    createJob({
      type: JOB_TYPES.SYNC_WEBHOOK,
      params: {
        ...write,
        integration,
        ...(document && { document: withOutsideIds(document) }),
        ...(removedItems && { removedItems: removedItems.map(withOutsideIds) }),
      },
      options: OPTIONS,
    });
  }
}

type Wanted = Readonly<{ communityId: string; system: string; collectionName: string; id: string }>;

/** Queues a job that tells an outside system of a document as it is now. Throws when there is nothing to tell. */
export function scheduleOnDemand({ communityId, system, collectionName, id }: Wanted): void {
  const integration = keysOf(INTEGRATIONS).find((name) => INTEGRATIONS[name]?.key === system);
  const told = integration && INTEGRATIONS[integration];
  if (!integration || !told?.onDemand?.[collectionName])
    throw new Error(`${system} is told of no ${collectionName} on demand`);
  const connection = getCollection(COMMUNITIES).findOne(communityId, { fields })?.[
    INTEGRATION_FIELDS[integration]
  ];
  if (!connection || !isConnectedTo(told, connection))
    throw new Error(`The event is not connected to ${system}`);
  const table = findCollection(collectionName)?.table;
  const [document] = table?.find({ selector: { _id: id, communityId }, limit: 1 }) ?? [];
  if (!document) throw new Error(`The event has no document "${id}" among its ${collectionName}`);
  createJob({
    type: JOB_TYPES.SYNC_WEBHOOK,
    params: { communityId, integration, collectionName, document, isOnDemand: true },
    options: OPTIONS,
  });
}

scheduleWebhooksWith(scheduleHook);
