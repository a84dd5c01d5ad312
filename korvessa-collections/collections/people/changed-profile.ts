import { getCollection } from "korvessa-platform/collection/registry";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { changedFields } from "korvessa-collections/collections/mixins/helpers";
import { renewSearchCache } from "korvessa-collections/collections/meetings/memberships/search";
import { renewFound } from "korvessa-collections/collections/people/told-to-others";
import type Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { get, pick } from "korvessa-vendor/lodash";

/** What messages show of their author. */
const SHOWN_OF_AUTHORS = ["firstName", "lastName", "photoId", "picture"];

type Change = Readonly<{
  profile: Profile;
  person: Person | undefined;
  modifier: Modifier;
  /** The profile as it was. */
  previous: unknown;
}>;

/** Whether a change switches something on, however it names the field. */
const sets = (modifier: Modifier, path: string): boolean =>
  Boolean(get(modifier, path) || get(modifier.$set, path));

/** What follows when a profile has changed. */
export function followChange({ profile, person, modifier, previous }: Change): void {
  person?.updateFromProfile(profile, buildNoopThrow());
  if (sets(modifier, "membership.isAdmin") && !get(previous, "membership.isAdmin")) resetPreferences(profile);
  const isRegistered = sets(modifier, "membership.firstRegisteredAt");
  if (isRegistered || sets(modifier, "membership.isVisible")) noteFirstAppearance(profile, isRegistered);
  refreshAuthor(profile, Object.keys(modifier.$set ?? {}));
}

/** By what meetings and messages are found through their people. */
const FOUND_BY = ["firstName", "lastName", "membership.isVisible"];

/** Whether a write may have changed any of it: most, such as counters, have not. */
export const concernsName = (modifier: Modifier): boolean =>
  changedFields(modifier).some((field) => FOUND_BY.some((path) => path.split(".")[0] === field));

/** Once a profile is found by its new name, so are the person's meetings, messages and calls. */
export function followName({ personId, communityId, ...profile }: Profile, previous: unknown): void {
  if (FOUND_BY.every((path) => get(profile, path) === get(previous, path))) return;
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find({ personId, communityId });
  for (const membership of memberships.fetch()) renewSearchCache(membership);
  renewFound({ personId, communityId });
}

/** Whoever becomes an administrator gets everything again, also what an event that is not open yet keeps back. */
function resetPreferences({ _id, communityId }: Profile): void {
  const $set = { "membership.communicationPreferences": {} };
  repair({ _id }, communityId, $set);
}

/** Whoever registers is shown, unless they were shown before and have been hidden since. */
function noteFirstAppearance({ _id, communityId }: Profile, isRegistered: boolean): void {
  repair({ _id, "membership.firstVisibleAt": null }, communityId, {
    "membership.firstVisibleAt": new Date(),
    ...(isRegistered && { "membership.isVisible": true }),
  });
}

function repair(selector: Selector, communityId: string, $set: Fields): void {
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  profiles.update(selector, { $set }, { noHooks: true, communityId }, buildNoopThrow());
}

/** Messages keep a copy of what they show of their author. */
function refreshAuthor(profile: Profile, changed: readonly string[]): void {
  const shown = Object.entries(pick(profile, SHOWN_OF_AUTHORS)).filter(([name]) => changed.includes(name));
  if (shown.length === 0) return;
  const { communityId, personId: authorId } = profile;
  getCollection(COLLECTIONS_NAMES.MESSAGES).update(
    { communityId, authorId, _author: { $ne: null } },
    { $set: Object.fromEntries(shown.map(([name, value]) => [`_author.${name}`, value])) },
    { multi: true, noHooks: true, communityId },
    buildNoopThrow(),
  );
}
