/*
 * Gathers the membership queries, reusing the profiles' organization query because memberships
 * have an organizationId too.
 */
import byOrganizationId from "korvessa-collections/query-builders/organizations/profiles/by-organization-id";
import { byPeopleIds } from "./by-people-ids";

export const organizationsMembershipsQueryBuilders = { byOrganizationId, byPeopleIds };
