/*
 * Answers an award for a lead's profile when a write pushes at least one interaction of the
 * request type; the modifier is looked at first, so other writes cost no lookup.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Award } from "korvessa-collections/collections/mixins/gamifiable/rules/award";
import type { Write } from "korvessa-collections/collections/mixins/gamifiable/rules";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { get } from "korvessa-vendor/lodash";

export function requestInformation({ id, modifier }: Write): Award | undefined {
  const pushed: unknown = modifier.$push?.["interactions"];
  // A push gives one interaction, or several under `$each`; `get` falls back to the pushed value
  // itself and `flat` makes one list of either.
  const interactions: unknown[] = [get(pushed, "$each", pushed)].flat();
  const isRequest = (one: unknown) => textOf(one, "type") === LEAD_INTERACTIONS_TYPES.REQUEST.value;
  const lead = interactions.some(isRequest) && getCollection(COLLECTIONS_NAMES.LEADS).findOne(id);
  if (!lead) return undefined;
  return { profileId: lead.getProfile()?._id, refIds: { organizationId: lead.organizationId } };
}
