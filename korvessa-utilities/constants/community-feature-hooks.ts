import { getCollection } from "korvessa-platform/collection/registry";
import type { NewDocument } from "korvessa-platform/collection/collection";
import { _console } from "korvessa-utilities/common/console";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { Provided } from "korvessa-utilities/common/provided";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { ATTRIBUTE_TYPE_PHONE_NUMBER } from "./attribute-types";
import { COLLECTIONS_NAMES } from "./collections-names";
import { CAMPAIGN_STATUS } from "./communication/campaign-status";
import { SYSTEM_CAMPAIGNS } from "./communication/system-campaigns";
import { COMMUNITY_CHECK_IN_FIELDS } from "./community-fields";
import type { CommunityFeatureValue } from "./community-features";
import { JOB_TYPES } from "./jobs/types";
import { buildTradeShowPageRoute } from "./system-pages";
import { table } from "./table";

export type SwitchedCommunity = Readonly<{ communityId: string; accountId: string }>;
type SwitchHook = (community: SwitchedCommunity) => void;

/** The meeting role of those who show a booth. */
export const DEFAULT_TRADE_SHOW_HOST_ROLE = table({
  name: "Trade show meeting host",
  key: "tradeShowHost",
  enabledForWebinarHost: true,
  isSystem: true,
});

/** The people attribute that holds a phone number. Visitors of an open event don't get it. */
export const PHONE_NUMBER_ATTRIBUTE = table({
  name: "phoneNumber",
  type: ATTRIBUTE_TYPE_PHONE_NUMBER,
  label: "Phone Number",
  group: "Basics",
  optional: true,
  isEditable: true,
  isSearchable: false,
  displaySignedInUsers: true,
});

function enableTradeShow({ communityId }: SwitchedCommunity): void {
  const routes = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES);
  const route = buildTradeShowPageRoute(communityId);
  if (route && !routes.findOne(route)) routes.insert(route);

  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  if (roles.findOne({ communityId, key: DEFAULT_TRADE_SHOW_HOST_ROLE.key })) return;
  roles.insert({ ...DEFAULT_TRADE_SHOW_HOST_ROLE, communityId });
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  const tradeShows = { communityId, isTradeShow: true, removedAt: { $exists: false } };
  for (const meeting of meetings.find(tradeShows, { fields: { _id: 1 } }).fetch()) {
    meetings.markToProcessTradeShows({ _id: meeting._id });
  }
}

function disableTradeShow({ communityId }: SwitchedCommunity): void {
  getCollection(COLLECTIONS_NAMES.MEETINGS).update(
    { communityId, isTradeShow: true },
    { $set: { isTradeShow: false } },
    { multi: true },
  );
  getCollection(COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS).remove({
    communityId,
    meetingId: { $exists: true, $ne: null },
  });
  const route = buildTradeShowPageRoute(communityId);
  if (route) getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).remove(route);
}

export const setCheckInFields =
  (value: boolean): SwitchHook =>
  ({ communityId }) => {
    const $set = Object.fromEntries(COMMUNITY_CHECK_IN_FIELDS.map((field) => [field, value]));
    getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(communityId, { $set });
  };

type TemplateBuilder = (communityId: string, contentLayouts: readonly unknown[]) => NewDocument;

/** How the auto scheduler's campaign is built; the system campaigns hand it in. */
export const autoSchedulerCompletionTemplate = new Provided<TemplateBuilder>(
  "the template of the auto scheduler's campaign",
);

function addAutoSchedulerTemplate({ communityId }: SwitchedCommunity): void {
  try {
    _console.log("Creating Auto Schedule Campaign Template", communityId);
    const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
    const existing = campaigns.findOne({
      communityId,
      isSystem: true,
      status: CAMPAIGN_STATUS.TEMPLATE,
      name: SYSTEM_CAMPAIGNS.SEND_AUTOSCHEDULER_COMPLETION_NOTIFICATION,
    });
    if (existing) {
      _console.warn("Campaign Template Already Exists");
      return;
    }
    const buildTemplate = autoSchedulerCompletionTemplate.get();
    const layouts = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS).find({ communityId });
    campaigns.insert(buildTemplate(communityId, layouts.fetch()));
  } catch (error) {
    // The feature works without its notice, so the switch stands.
    _console.error("Could Not Create Template", communityId);
    _console.error(error instanceof Error ? error.stack : error);
  }
}

const firstAddress = (user: unknown): string | undefined => {
  const emails = memberOf(user, "emails");
  return Array.isArray(emails) ? textOf(emails[0], "address") : undefined;
};

/** Gives people and organizations what a scanner needs: hashed addresses, QR codes, a place for phone numbers. */
function prepareScanning({ communityId, accountId }: SwitchedCommunity): void {
  // By now the switch may have been taken back, with the whole community.
  if (!getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)) return;
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
  if (!people.findOne({ emailHash: { $exists: false } }, { fields: { _id: 1 } })) return;

  const users = getCollection(COLLECTIONS_NAMES.USERS);
  for (const user of users.find({ accountId }).fetch()) {
    const id = user._id;
    const address = firstAddress(user);
    if (address) people.updateEmailHash(id, address, true);
    if (!user.qrCodeUrl) users.updateQrCodeUrl(id);
  }
  const organizations = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS);
  for (const organization of organizations.find({ accountId }).fetch()) {
    if (!organization.qrCodeUrl) organization.updateQrCodeUrl();
  }
  const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES);
  const attribute = { communityId, collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES };
  if (!attributes.findOne({ ...attribute, name: PHONE_NUMBER_ATTRIBUTE.name })) {
    attributes.insert({ ...PHONE_NUMBER_ATTRIBUTE, ...attribute });
  }
}

/** Walks through all users of an account, so it lets the answer to the switch go out first. */
function prepareScanningSoon(community: SwitchedCommunity): void {
  setTimeout(() => {
    try {
      prepareScanning(community);
    } catch (error) {
      _console.error("Could not prepare the people of a community for scanning", community, error);
    }
  }, 100);
}

/** It rebuilds a page and the head of all others, which nobody should wait for. */
function enableTalkNowSoon({ communityId }: SwitchedCommunity): void {
  createJob({ type: JOB_TYPES.ENABLE_TALK_NOW, params: { communityId } });
}

/** There may be thousands of meetings. */
function openDiscussionsSoon({ communityId }: SwitchedCommunity): void {
  createJob({ type: JOB_TYPES.OPEN_DISCUSSIONS, params: { communityId } });
}

type SwitchHooks = Readonly<{ onEnable?: SwitchHook; onDisable?: SwitchHook }>;

/** What makes a community's data match its features. Every hook may run again without harm. */
const COMMUNITY_FEATURE_HOOKS: Readonly<Partial<Record<CommunityFeatureValue, SwitchHooks>>> = table({
  AUTO_SCHEDULE: { onEnable: addAutoSchedulerTemplate },
  CHECK_IN: { onEnable: setCheckInFields(true), onDisable: setCheckInFields(false) },
  LEAD_RETRIEVAL: { onEnable: prepareScanningSoon },
  MEETINGS_MESSAGES: { onEnable: openDiscussionsSoon },
  ORGANIZATION_MESSAGES: { onEnable: openDiscussionsSoon },
  TALK_NOW: { onEnable: enableTalkNowSoon },
  TRADE_SHOW: { onEnable: enableTradeShow, onDisable: disableTradeShow },
});

const hooksOf = (feature: string): SwitchHooks =>
  Object.entries(COMMUNITY_FEATURE_HOOKS).find(([value]) => value === feature)?.[1] ?? {};

/** Runs the hooks of all features that a change of a community's `features` switches. Server only. */
export function runFeatureHooks(
  community: SwitchedCommunity,
  before: readonly string[] = [],
  after: readonly string[] = [],
): void {
  for (const feature of after) if (!before.includes(feature)) hooksOf(feature).onEnable?.(community);
  for (const feature of before) if (!after.includes(feature)) hooksOf(feature).onDisable?.(community);
}
