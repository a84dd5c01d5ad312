import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";

/** Makes a person staff of an organisation in one community. */
export const organizationMembershipSchema = schema({ organizationId: Id, personId: Id }, "everyone")
  .extend(communityOwned())
  .extend(timestamps);

export type OrganizationMembership = DocumentOf<typeof organizationMembershipSchema>;
