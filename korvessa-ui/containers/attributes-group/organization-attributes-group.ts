/*
 * Feeds the attributes group on an organisation's page. The steps depend on their order: the id is
 * taken from the address, the organisation and its profile are found with it, and the attribute
 * values are then read from the profile, the default owner when none is named.
 */
import { AttributesGroup } from "korvessa-ui/components/attributes-group/attributes-group";
import {
  attributesByContext,
  createAttributesComposer,
} from "korvessa-ui/containers/attributes-group/helpers";
import type { RouteProps } from "korvessa-ui/containers/helpers/container";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { forOrganizationData } from "korvessa-ui/containers/helpers/organizations/profiles";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * An id in routeParams wins; one that is missing or empty there is taken from params.
 */
type Place = RouteProps &
  Readonly<{ params?: Readonly<Record<string, string | null | undefined>> | null | undefined }>;

/** Brings what the page's organisation holds in the fields that its community has added. */
export const organizationAttributesComposer = attributesByContext(
  compose(
    adds("withOrganizationId", ({ routeParams, params }: Place) => ({
      organizationId: routeParams?.["organizationId"] || params?.["organizationId"],
    })),
    withOrganization()(),
    forOrganizationData(),
    createAttributesComposer({ collectionName: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES }),
  ),
);

export const OrganizationAttributesGroupData = organizationAttributesComposer(AttributesGroup);
