/*
 * Prepares all that the detail view of an organisation shows: its profile, its showcase meetings,
 * its attributes and its files. The organisation is found first, because the id by which the
 * meetings are looked up is taken from it. Two sets of attributes then pass through under related
 * names, those of people for the meeting cards and those of the organisation itself, so the first
 * set is removed before the second is made.
 */
import { OrganizationDetailWidget } from "korvessa-ui/components/widgets/organization-detail";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { createAttributesComposer } from "korvessa-ui/containers/attributes-group/helpers";
import type { AttributesData } from "korvessa-ui/containers/attributes-group/helpers";
import { meetingsByOrganizationId } from "korvessa-ui/containers/helpers/meetings/by-organization";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import { meetingsSortOf } from "korvessa-ui/containers/widgets/shared/meetings-sort";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useMemo } from "korvessa-vendor/react";

type Given = Readonly<{
  widgetConfig?: WidgetConfigOf<"OrganizationDetail"> | undefined;
  organization?: Readonly<{ _id: string }> | undefined;
}>;

/**
 * Both constants are lists of names to leave out. The empty `ALL` therefore lets every attribute
 * through, and this one holds back the description.
 */
const WITHOUT_DESCRIPTION: readonly string[] = ["description"];
const ALL: readonly string[] = [];

/**
 * The settings step needs `organization` from the step before it, and its `sortBy` is memoised so
 * that it stays the same object while `widgetConfig` does. The later filter needs both
 * `attributesData` and `ignoreAttributeNames`. With attributes "description" and "website", a set
 * `detachDescription` keeps both and an unset one keeps "website" alone. An attribute without a
 * name counts as "", which neither list holds, so it stays.
 */
export default compose(
  withAppRouter(),
  communityAware({ callerName: "OrganizationDetail" }),
  withOrganization()(),
  adds("withOrganizationSettings", ({ widgetConfig, organization }: Given) => ({
    ignoreAttributeNames: widgetConfig?.detachDescription ? ALL : WITHOUT_DESCRIPTION,
    organizationIdForShowCaseMeetings: organization?._id,
    sortBy: useMemo(() => meetingsSortOf(widgetConfig?.showcaseMeetingSortBy), [widgetConfig]),
  })),
  meetingsByOrganizationId({ organizationPropName: "organizationIdForShowCaseMeetings" }),
  // The cards of these meetings show their speakers' own fields.
  attributesByCollectionName({ collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES }),
  // The attributes below are others, in an order of their own.
  withoutProps("sortBy", "attributes"),
  createAttributesComposer({ collectionName: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES }),
  adds(
    "withoutIgnoredAttributes",
    ({
      attributesData,
      ignoreAttributeNames,
    }: AttributesData & Readonly<{ ignoreAttributeNames: readonly string[] }>) => ({
      attributesData: attributesData.filter(
        ({ attribute }) => !ignoreAttributeNames.includes(attribute?.name ?? ""),
      ),
    }),
  ),
  currentPersonAware(),
  widget("OrganizationDetail"),
  fileListComposer,
)(OrganizationDetailWidget);
