/*
 * Turns a stored lead into answers about who met whom. The interactions are put in order of time
 * first, and the first contact, the first scan and the person who scanned are all read from that
 * order. Other methods follow the ids on the lead to the organisation and to profiles, which are
 * looked up by person and community together.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import type Organization from "korvessa-collections/models/organizations/organization";
import type Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { type Lead as LeadFields, leadSchema } from "korvessa-schema/models/leads/lead";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_INTERACTIONS_TYPES, LEAD_TYPES } from "korvessa-utilities/constants/leads";

export type Interaction = LeadFields["interactions"][number];

/** One person's interest in one organisation, with all that came of it. */
export class Lead extends mix(collectedRecordOf(leadSchema), communityOwned()) {
  /** Whether the person has only looked, and not sought contact. */
  isPassive(): boolean {
    return this.type === LEAD_TYPES.PASSIVE.value;
  }

  /** Oldest first. The lead's own list stays in this order. */
  getSortedInteractions(): Interaction[] {
    return sortInteractions(this.interactions);
  }

  getFirstInteraction(): Interaction | undefined {
    return this.getSortedInteractions()[0];
  }

  getFirstScan(): Interaction | undefined {
    // The list is already in ascending order, so the first match is the earliest scan: with a scan
    // at 300, another type at 100 and a scan at 200, it is the one at 200.
    return this.getSortedInteractions().find(({ type }) => type === LEAD_INTERACTIONS_TYPES.SCANNED.value);
  }

  getWhoScanned(): Person | undefined {
    return getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(this.getFirstScan()?.personId);
  }

  getOrganization(): Organization | undefined {
    return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS).findOne(this.organizationId);
  }

  /** The organisation's staff whom the person has met in private meetings. */
  getStaffMet(): Profile[] {
    const { staffMet = [], communityId } = this;
    if (staffMet.length === 0) return [];
    // Each entry holds a list of ids, so they are flattened into one. Somebody met twice appears
    // twice here, but $in still returns each matching profile once.
    const personId = { $in: staffMet.flatMap(({ staffPeopleIds }) => staffPeopleIds) };
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find({ personId, communityId }).fetch();
  }

  getProfile(): Profile | undefined {
    const { personId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId });
  }
}

/**
 * Sorts the array it is given and returns that same array, so callers who need the old order must
 * pass a copy. Number turns the dates into milliseconds for the subtraction.
 */
export const sortInteractions = (interactions: Interaction[]): Interaction[] =>
  interactions.sort((one, other) => Number(one.createdAt) - Number(other.createdAt));
