/*
 * Sets or clears the mark that a person takes calls for their booth. The caller's standing is
 * turned into a condition on staffOrganizationId, and that condition goes into the update itself,
 * so permission and write are decided by one selector. Nothing happens in a simulation.
 */
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import membershipSchema from "korvessa-schema/models/people/membership";
import profileSchema from "korvessa-schema/models/people/profile";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

const argumentSchema = membershipSchema
  .pick("isTalkNowStaff")
  .extend(profileSchema.pick("personId"))
  .extend(scopedSchema);

/** Staff say who of them answers the calls to their booth. Administrators say it for every booth. */
export const toggleIsTalkNowStaff = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "people/profiles#toggleIsTalkNowStaff",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  mixins: [scoped],
  // Leaving isTalkNowStaff out counts as false and clears the mark.
  run({ personId, isTalkNowStaff = false }) {
    if (this.isSimulation) return;
    const { communityId, personId: callerId } = participant(this);
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const caller = profiles.findOne({ personId: callerId, communityId, removedAt: null });
    // For an administrator this is the condition { $ne: null }, which fits a profile of any booth.
    // For others it is false, and the next line falls back to the caller's own booth: staff of "a"
    // can change just profiles with staffOrganizationId "a".
    const ofAnyBooth = isAdministrator(callerId, communityId) && { $ne: null };
    const staffOrganizationId = ofAnyBooth || caller?.staffOrganizationId;
    if (!staffOrganizationId)
      throw new MethodError(NOT_ALLOWED_ERROR, "Only staff members can perform this action");
    const changed = profiles.update(
      { personId, communityId, staffOrganizationId },
      { $set: { "membership.isTalkNowStaff": isTalkNowStaff } },
    );
    // The update itself tells whether the person was within reach: when no profile fits the
    // selector, the count is 0 and the caller is refused.
    if (changed === 0)
      throw new MethodError(NOT_ALLOWED_ERROR, "This person works for another booth, and takes calls there.");
  },
});
