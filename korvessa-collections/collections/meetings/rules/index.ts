/*
 * Puts a write to a meeting through a fixed list of rules before it is stored.
 * validateMeetingChange reads the stored meeting, joins it with the parsed new values into one
 * change object and hands that to the rules in turn. The first rule that throws ends the run, so
 * the order of the list decides which error is seen when several apply.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import { checkFamily } from "korvessa-collections/collections/meetings/rules/family";
import { checkFreeHosts } from "korvessa-collections/collections/meetings/rules/free-hosts";
import {
  checkFreeLocation,
  checkReservedLocation,
} from "korvessa-collections/collections/meetings/rules/location";
import { type Rule, writtenSchema } from "korvessa-collections/collections/meetings/rules/meeting-change";
import { checkRequestQuota } from "korvessa-collections/collections/meetings/rules/request-quota";
import { checkStartedMeeting } from "korvessa-collections/collections/meetings/rules/started-meeting";
import { checkTimes } from "korvessa-collections/collections/meetings/rules/times";
import { checkVideoData } from "korvessa-collections/collections/meetings/rules/video-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export { validateTalkNowOverlap } from "korvessa-collections/collections/meetings/rules/talk-now-overlap";
export { validateTradeShowRange } from "korvessa-collections/collections/meetings/rules/trade-show-range";

/** What a write must not do, in the order in which it is refused. */
const RULES: readonly Readonly<{ check: Rule; isForServer?: true }>[] = [
  { check: checkTimes },
  { check: checkStartedMeeting },
  { check: checkFreeHosts, isForServer: true },
  { check: checkReservedLocation, isForServer: true },
  { check: checkFreeLocation, isForServer: true },
  { check: checkRequestQuota, isForServer: true },
  { check: checkVideoData },
  { check: checkFamily },
];

type Write = Readonly<{
  /** The new meeting, or what an update sets. */
  doc?: Fields | undefined;
  /**
   * Finds the meeting as it is before the write. Without it stored is undefined, which rules such
   * as checkFreeHosts take for a new meeting.
   */
  selector?: Selector | undefined;
  /**
   * Of these only the names reach the rules, in fields; their values are not passed on.
   */
  unset?: Fields | undefined;
  options?: Readonly<{ _updatingZemloData?: unknown }>;
}>;

/** Throws when a meeting must not be stored or changed like this. */
export function validateMeetingChange({ doc, selector, unset, options = {} }: Write): void {
  // A write that neither sets nor unsets anything has nothing to check, and the stored meeting
  // isn't even read.
  if (!doc && !unset) return;
  const stored = selector && getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(selector);
  const { _id } = doc ?? {};
  // The id is taken from the document itself and only when it is a string, since checkFamily uses
  // it to look for children.
  const written = {
    ...writtenSchema.parse(doc ?? {}),
    ...(typeof _id === "string" && { _id }),
  };
  // Setting title and unsetting locationId gives the fields ["title", "locationId"]. The names
  // come from the write as given, before the schema has parsed it.
  const change = {
    written,
    fields: [...Object.keys(doc ?? {}), ...Object.keys(unset ?? {})],
    stored,
    communityId: written.communityId ?? stored?.communityId,
    isUpdatingVideo: Boolean(options._updatingZemloData),
  };
  // Off the server the rules marked isForServer are left out, so a write that passes there can
  // still be refused on the server.
  for (const { check, isForServer } of RULES) if (isServer || !isForServer) check(change);
}
