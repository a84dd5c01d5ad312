/*
 * Carries the effects of a changed community to whatever depends on it. followChange hands one
 * pair of records, before and now, to the functions in CONSEQUENCES one after another. Apart from
 * ensureQrCode, which looks only at the present record, they compare fields of the two and act on
 * a difference; isThemeForced lets followTheme act without one. They return nothing and share only
 * the change, so an error thrown by one keeps the later ones from running.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import {
  createTemplate,
  updateTemplate,
} from "korvessa-collections/collections/communities/data-creators/template";
import { resetContentLayoutByCommunity } from "korvessa-collections/collections/communication/helpers";
import { updateCalendars } from "korvessa-collections/collections/meetings/update-calendars";
import type Community from "korvessa-collections/models/communities/community";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { runFeatureHooks } from "korvessa-utilities/constants/community-feature-hooks";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { addCommunity, removeCommunity } from "korvessa-utilities/lib/hypervisor/hypervisor-api";

type Change = Readonly<{ before: Community; now: Community; isThemeForced: boolean }>;

/** The central registry knows the communities that are open. */
function tellRegistry({ before, now }: Change): void {
  // Only the crossing between open and closed counts: replacing one disabledAt date by another
  // reaches neither call.
  if (now.disabledAt && !before.disabledAt) removeCommunity(now._id);
  if (!now.disabledAt && before.disabledAt) addCommunity(now._id);
}

function ensureQrCode({ now }: Change): void {
  if (!now.qrCodeUrl) now.updateQrCodeUrl();
}

function followFeatures({ before, now }: Change): void {
  const { _id: communityId, accountId } = now;
  runFeatureHooks({ communityId, accountId }, before.features, now.features);
}

function followTradeShows({
  before,
  now: { _id: communityId, enableTradeShowByOrganization },
}: Change): void {
  // Boolean makes a missing flag equal to false, so writing false for the first time does not mark
  // the meetings.
  if (Boolean(enableTradeShowByOrganization) !== Boolean(before.enableTradeShowByOrganization))
    getCollection(COLLECTIONS_NAMES.MEETINGS).markToProcessTradeShows({ communityId, isTradeShow: true });
}

function followPermissions({ before, now }: Change): void {
  // Either direction of this flag resets the permissions, even when the mode stays the same.
  const isCustomized = (community: Community): boolean => Boolean(community.isPermissionsCustomized);
  if (now.permissionsMode !== before.permissionsMode || isCustomized(now) !== isCustomized(before))
    now.resetPermissions();
}

function followTheme({ before, now, isThemeForced }: Change): void {
  const { _id: communityId, accountId, theme } = now;
  if (theme === before.theme && !isThemeForced) return;
  updateTemplate({ communityId, accountId, theme, prevTheme: before.theme });
  resetContentLayoutByCommunity(communityId);
}

/** A website that is opened later gets its pages then. */
function followWebsite({ before, now: { _id: communityId, accountId, websiteEnabled } }: Change): void {
  // Only the step from off to on creates pages; switching the website off changes nothing here.
  if (websiteEnabled && !before.websiteEnabled) createTemplate({ communityId, accountId }, true);
}

/** When private meetings can be held: all through the event, where the community has not said so. */
const privateWindow = (community: Community): readonly (number | undefined)[] =>
  [
    community.privateMeetingsStartsAt ?? community.startsAt,
    community.privateMeetingsEndsAt ?? community.endsAt,
  ].map((date) => (date ? moment(date).valueOf() : undefined));

/** What was planned keeps its time of day. The clocks of the event's own days count: summer time may differ. */
function moveMeetings(community: Community, from: string, to: string): void {
  const { _id: communityId, startsAt } = community;
  // Minutes from UTC on the day the event starts, not today. For a start in July, Paris gives 120
  // and New York -240, so a move from Paris to New York makes hoursDiff (-240 - 120) / 60 = -6.
  // Zones with half hours give fractions, and Paris to Berlin gives 0, which creates no job.
  const offset = (timeZone: string): number => moment(startsAt).tz(timeZone).utcOffset();
  const hoursDiff = (offset(to) - offset(from)) / 60;
  if (hoursDiff !== 0)
    createJob({ type: JOB_TYPES.MEETINGS_UPDATE_STARTS_AT, params: { communityId, hoursDiff } });
}

function followTimes({ before, now }: Change): void {
  const { _id: communityId, timeZone } = now;
  const isOtherZone = timeZone !== before.timeZone;
  const windowBefore = privateWindow(before);
  // privateWindow gives numbers, so === compares moments in time; two Date objects would differ
  // even for the same moment. A shifted startsAt shows up here only where privateMeetingsStartsAt
  // is absent.
  if (!isOtherZone && privateWindow(now).every((time, index) => time === windowBefore[index])) return;
  // An offset needs both zones. When one is missing the meetings stay as they are, but the
  // calendars are still updated.
  if (isOtherZone && timeZone && before.timeZone) moveMeetings(now, before.timeZone, timeZone);
  updateCalendars([communityId], timeZone);
}

/** What follows when a community has changed, in this order. */
const CONSEQUENCES: readonly ((change: Change) => void)[] = [
  tellRegistry,
  ensureQrCode,
  followFeatures,
  followTradeShows,
  followPermissions,
  followTheme,
  followWebsite,
  followTimes,
];

export function followChange(change: Change): void {
  for (const follow of CONSEQUENCES) follow(change);
}
