import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { followStaff } from "korvessa-collections/collections/organizations/staff";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who had been on a booth's staff for a while, be it by mistake, was never shown among its leads again. */
export const regainLeads: Migration = {
  number: 17,
  name: "show those among a booth's leads who are no longer on its staff",
  run: (store) =>
    eachInBatches(
      store,
      COLLECTIONS_NAMES.LEADS,
      { isOrganizationStaff: false, "interactions.isOrganizationStaff": true },
      ({ communityId, organizationId, personId }) =>
        followStaff({
          communityId: String(communityId),
          organizationId: String(organizationId),
          personId: String(personId),
        }),
    ),
};
