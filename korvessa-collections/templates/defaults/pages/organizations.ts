/*
 * Defines the pages that list organizations, show one of them and let it be edited. The leads and
 * the settings share one content, and the list of organizations stands on both a system page and a
 * preset page.
 */
import { OrganizationSettingsFactory } from "korvessa-collections/obj-factories/widget-configs/defaults/plain";
import {
  OrganizationDetail,
  OrganizationHeaderBanner,
  OrganizationsList,
  PageHeader,
} from "korvessa-collections/obj-factories/widget-configs/samples";
import { contentOf, inStyle, styledContentOf } from "korvessa-collections/templates/defaults/pages/content";
import { inAllThemes } from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import {
  presetPage,
  routedSystemPage,
  systemPage,
  withoutFooter,
} from "korvessa-collections/templates/defaults/pages/page-template";
import { defineFactory } from "korvessa-utilities/common/factories";
import { PRESET_PAGES_TYPES } from "korvessa-utilities/constants/preset-pages";
import { TYPES } from "korvessa-utilities/constants/system-pages";

/**
 * Used by two pages, so a change made for the settings shows on the leads as well.
 */
const settings = contentOf(PageHeader, inStyle(OrganizationSettingsFactory, { paddingTop: "0" }));

export const OrganizationLeadsPage = systemPage(TYPES.ORGANIZATION_LEADS, "Leads", settings);
export const OrganizationSettingsPage = systemPage(
  TYPES.ORGANIZATION_SETTINGS,
  "Edit my organization",
  settings,
);

/**
 * The banner comes first and the header below it serves as the way back; without bottom padding on
 * the banner, no gap of its own parts the two.
 */
const details = styledContentOf(
  inStyle(OrganizationHeaderBanner, { paddingBottom: "0" }),
  defineFactory(PageHeader).attr("isBackButtonMode", true),
  OrganizationDetail,
);

export const OrganizationDetails = withoutFooter(
  routedSystemPage(TYPES.ORGANIZATION_DETAILS, "Organization Details", inAllThemes(details)),
);

/** Nobody needs a right of their own to see it. */
export const Organizations = withoutFooter(
  systemPage(TYPES.ORGANIZATIONS, "Organizations", inAllThemes(contentOf(OrganizationsList))),
).attr("_roleNames", undefined);

/**
 * Shows the same list as Organizations, but as a preset page, and leaves the role names as
 * presetPage sets them.
 */
export const Exhibitors = withoutFooter(
  presetPage(PRESET_PAGES_TYPES.EXHIBITORS, "Exhibitors", contentOf(OrganizationsList)),
);
