import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice } from "korvessa-platform/documents/types";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { pick, pickBy } from "korvessa-vendor/lodash";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import type essentials from "korvessa-schema/models/people/essentials";
import personSchema from "korvessa-schema/models/people/person";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

/** What a person has in common with each of their profiles. The profile that was written last has the say. */
const SHARED_FIELDS: Readonly<Record<keyof DocumentOf<typeof essentials>, boolean>> = {
  firstName: true,
  normalizedFirstName: false,
  lastName: true,
  normalizedLastName: false,
  credentials: true,
  gender: true,
  signUpAccessCode: false,
};

/** Somebody who has a user, in whatever communities they take part. */
export default class Person extends collectedRecordOf(personSchema) {
  /** How the person takes part in a community; nothing when they do not, or no longer. */
  profileFor(communityId: string | null | undefined, fields?: FieldChoice): Profile | undefined {
    if (!communityId) return undefined;
    const selector = { personId: this._id, communityId, removedAt: null };
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(selector, { fields });
  }

  getFullName(): string {
    return [this.firstName, this.lastName].filter(Boolean).join(" ");
  }

  primaryEmail(): string | undefined {
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(this.userId, { fields: { emails: 1 } });
    return user?.emails?.[0]?.address;
  }

  /** For outside services that want an address of everybody. No mail reaches the made up one. */
  getPrimaryOrFakeEmail(): string {
    return this.primaryEmail() ?? `${this._id.toLowerCase()}@no-address.invalid`;
  }

  /** The picture of the profile that was written last. */
  photoUrl(): string {
    const selector = { personId: this._id, removedAt: null, "picture.url": { $ne: null } };
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const latest = profiles.findOne(selector, { sort: { updatedAt: -1 }, fields: { picture: 1 } });
    return latest?.photoUrl() ?? DEFAULT_PROFILE_IMAGE_URL;
  }

  /** Takes over what a profile says about the person themselves. */
  updateFromProfile(profile: Profile, done?: (error?: unknown) => void): void {
    const present = pick(profile, Object.keys(pickBy(SHARED_FIELDS)));
    const changed = Object.entries(present).filter(([name, value]) => memberOf(this, name) !== value);
    if (changed.length === 0) {
      done?.();
      return;
    }
    const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
    people.update(this._id, { $set: Object.fromEntries(changed) }, {}, done);
  }
}
