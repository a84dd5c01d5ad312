/*
 * Puts the creators for organizations into the order in which they run.
 */
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import createOrganizationAttributes from "korvessa-collections/collections/communities/data-creators/defaults/organizations-config/attributes";
import createOrganizationLabelSets from "korvessa-collections/collections/communities/data-creators/defaults/organizations-config/label-sets";

/**
 * The attributes read the label sets, so in the other order there would be no fields for Type and
 * Tags.
 */
export const organizationsConfig: readonly Creator[] = [
  createOrganizationLabelSets,
  createOrganizationAttributes,
];
