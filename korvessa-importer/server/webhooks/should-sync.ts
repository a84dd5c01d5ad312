/*
 * Decides from a reported change whether an integration should get a job for it. All the checks
 * read the fields that the modifier sets, through setBy; most are built from setsAll or setsOneOf,
 * and the one for Aventri also looks up the stored profile.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Modifier } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What an integration sees of a change before it asks for a job. */
export type Change = Readonly<{
  modifier?: Modifier | undefined;
  document?: object;
  previousDocument?: object;
}>;

/**
 * A change without a modifier, or one that has no $set, counts as setting nothing, so the checks
 * below answer false.
 */
const setBy = ({ modifier }: Change): Readonly<Fields> => modifier?.$set ?? {};

/**
 * A field counts only with a truthy value: setting checkedInAt to null, as when a check-in is
 * undone, does not pass.
 */
const setsAll =
  (...names: readonly string[]) =>
  (change: Change): boolean =>
    names.every((name) => Boolean(setBy(change)[name]));

const setsOneOf =
  (...names: readonly string[]) =>
  (change: Change): boolean =>
    names.some((name) => Boolean(setBy(change)[name]));

/** A profile that says whose it is, of somebody who has signed in. */
export function shouldSyncAventriPeople(change: Change): boolean {
  // Both ids must be in the $set itself; having them on the document is not enough.
  const { communityId, personId } = setBy(change);
  if (!communityId || !personId) return false;
  const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ communityId, personId });
  return Boolean(profile?.membership?.firstSignedInAt);
}

export const shouldSyncEloquaMeetingAttendance = setsOneOf("checkedInAt", "checkedOutAt");
export const shouldSyncMarketoBolvaneMeetingAttendance = setsAll("checkedInAt");
export const shouldSyncMarketoFennarokMeetingAttendance = setsOneOf("checkedInAt", "checkedOutAt");
export const shouldSyncMicrosoftAttendance = setsAll("checkedInAt");
/**
 * All three must be set by the same write; a check-in that leaves out checkedInByPersonId does not
 * pass.
 */
export const shouldCreateYourmembershipCEUCredit = setsAll("checkedInAt", "checkedInByPersonId", "updatedAt");
export const shouldSyncDUNVORRAMembershipStatus = setsOneOf("checkedInAt", "checkedOutAt");
