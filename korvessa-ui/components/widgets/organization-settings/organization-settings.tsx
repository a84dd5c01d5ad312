/*
 * Draws the tabs in which an organisation's staff looks after its booth, inside the common widget
 * frame. A table of screens maps each path to a label and a function that draws it; the widget
 * picks the one for the active path and calls only that function. Changing tabs and opening a lead
 * both go through the router, so the address decides what is shown and no state is kept here. The
 * title of the page is set to match the chosen screen.
 */
import { setPageMeta } from "korvessa-ui/actions/meta";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { EditProfile } from "korvessa-ui/components/widgets/organization-settings/edit/edit-profile";
import { EditStaff } from "korvessa-ui/components/widgets/organization-settings/edit/edit-staff";
import { LeadsTable } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/leads-table";
import { OrganizationMetrics } from "korvessa-ui/components/widgets/organization-settings/metrics/organization-metrics";
import { OrganizationContentAssets } from "korvessa-ui/components/widgets/organization-settings/organization-content-assets";
import { OrganizationPolls } from "korvessa-ui/components/widgets/organization-settings/organization-polls";
import { OrganizationTalkNowCallLog } from "korvessa-ui/components/widgets/organization-settings/organization-talk-now";
import { NotThere } from "korvessa-ui/components/widgets/not-there";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { OrganizationLeadsContainer } from "korvessa-ui/containers/widgets/organization-settings/organization-leads";
import type { Community } from "korvessa-ui/contexts/community";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import type { AppDispatch } from "korvessa-ui/store-state";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { LEAD_TYPES } from "korvessa-utilities/constants/leads";
import { Fragment, Suspense, useEffect } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * Loaded by a dynamic import, which is why a Suspense surrounds the tabs below. It has no
 * fallback, so nothing stands in their place until they arrive.
 */
const Tabs = lazyPart(() => import("korvessa-ui/components/shared/kit/tabs"));

/**
 * These paths serve twice: as keys of the tabs and as the first part of each screen's address.
 */
const {
  LEADS,
  METRICS,
  ORGANIZATION_CONTENT_ASSETS,
  ORGANIZATION_SETTINGS,
  ORGANIZATION_TALK_NOW,
  POLLS,
  VISITS,
} = APP_PATHS;

type Props = WidgetViewProps<"OrganizationSettings"> &
  Omit<WidgetPlace, "widgetConfig"> &
  Readonly<{
    organizationId: string;
    /**
     * If this is missing, or has no profile in the present community, the widget shows a notice
     * instead of the tabs.
     */
    organization?: RecordIn<"organizations"> | undefined;
    community: Community;
    personId: string | null | undefined;
    /** The organisation that the address names: an administrator looks after any of them. */
    namedOrganizationId?: string | undefined;
  }>;

/** The screens share a page, whose own name says nothing of them. */
function PageTitle({ pageId, title }: Readonly<{ pageId: string | undefined; title: string | undefined }>) {
  const dispatch = useDispatch<AppDispatch>();
  // Waits until both the page and the title are known, and dispatches again only when one of them
  // changes, not on each render.
  useEffect(() => {
    if (pageId && title) dispatch(setPageMeta({ id: pageId, title }));
  }, [dispatch, pageId, title]);
  // It draws nothing and exists for its effect. As a component it can be placed after the widget's
  // early return, where a hook could not be called.
  return null;
}

/**
 * What the screens need once the widget has made sure that there is something to show: the
 * organisation, optional in the widget's own props, is required here, and so is its profile.
 */
type Booth = Pick<Props, "organizationId" | "community" | "personId" | "styleName"> &
  Readonly<{
    organization: RecordIn<"organizations">;
    profile: RecordIn<"organizations-profiles">;
    /** The lead that is looked at. */
    leadId: string | undefined;
    /**
     * Null leaves the details and goes back to the list of leads.
     */
    openLead: (leadId: string | null) => void;
  }>;

/** The screens by their paths, in the order of their tabs. */
function screensOf({
  organizationId,
  organization,
  profile,
  community,
  personId,
  leadId,
  openLead,
  styleName,
}: Booth): Readonly<Record<string, readonly [label: string, draw: () => ReactNode]>> {
  const communityId = community._id;
  // The values are functions, so building this table creates none of the screens. Object.entries
  // keeps the order in which the keys are written, and that becomes the order of the tabs. Visits
  // shares openLead with Leads, so a click on a visitor leads over to the Leads tab. With the Talk
  // Now feature off, the last spread gets false and adds no key, and the tab is gone.
  return {
    [ORGANIZATION_SETTINGS]: [
      "Profile",
      () => (
        <div {...styleName("columns")}>
          <div {...styleName("main")}>
            <EditProfile organizationProfile={profile} communityId={communityId} styleName={styleName} />
          </div>
          <div {...styleName("aside")}>
            <EditStaff {...{ organizationId, community }} currentPersonId={personId} />
          </div>
        </div>
      ),
    ],
    [ORGANIZATION_CONTENT_ASSETS]: [
      "Files",
      () => <OrganizationContentAssets {...{ organization, community, personId, styleName }} />,
    ],
    [POLLS]: ["Polls", () => <OrganizationPolls {...{ communityId, profile, styleName }} />],
    [LEADS]: [
      "Leads",
      () => (
        <LeadsTable
          {...{ organizationId, communityId, styleName }}
          currentPersonId={personId}
          leadId={leadId}
          openLead={openLead}
        />
      ),
    ],
    [VISITS]: [
      "Visits",
      () => (
        <OrganizationLeadsContainer
          organizationId={organizationId}
          type={LEAD_TYPES.PASSIVE.value}
          openLead={openLead}
        />
      ),
    ],
    [METRICS]: [
      "Metrics",
      () => (
        <OrganizationMetrics
          {...{ organizationId, community, styleName }}
          name={profile.name ?? "Organization"}
        />
      ),
    ],
    ...(community.isSomeFeatureEnabled(COMMUNITY_FEATURES.TALK_NOW) && {
      [ORGANIZATION_TALK_NOW]: [
        "Talk Now",
        () => <OrganizationTalkNowCallLog organizationId={organizationId} styleName={styleName} />,
      ],
    }),
  };
}

/** Where an organisation's staff looks after its booth: each screen has an address of its own. */
const OrganizationSettingsWidget = styleNames()(function OrganizationSettingsWidget({
  active = ORGANIZATION_SETTINGS,
  organization,
  organizationId,
  namedOrganizationId,
  community,
  personId,
  routeParams,
  page,
  styleName,
  tagName,
  style,
}: Props) {
  // Called before the early return below, so that the order of hooks stays the same whether or not
  // the organisation is there.
  const appRouter = useAppRouter();
  const profile = organization?.profileFor(community._id);
  if (!organization || !profile) return <NotThere subject="organization" styleName={styleName} />;
  // Joins the parts to one path from the root and drops the query: open("a", "b") goes to "/a/b".
  // Without a router the call does nothing.
  const open = (...path: readonly string[]): void =>
    void appRouter?.push((at) => at.reset(`/${path.join("/")}`, { keepQuery: false }).value);
  // The id is appended only if the present address names an organisation. An administrator thus
  // stays with the same one when changing tabs, while the staff's own addresses remain short.
  const openScreen = (key: string): void => open(key, ...(namedOrganizationId ? [namedOrganizationId] : []));
  // Closing goes through openScreen and not through open, so that a named organisation is kept in
  // the address.
  const openLead = (leadId: string | null): void =>
    leadId ? open(LEADS, "lead-details", leadId) : openScreen(LEADS);
  const screens = screensOf({
    ...{ organizationId, organization, profile, community, personId, openLead, styleName },
    leadId: routeParams?.["leadId"] ?? undefined,
  });
  // The event may have switched off what an old link leads to.
  const shown = Object.hasOwn(screens, active) ? active : ORGANIZATION_SETTINGS;
  // Taken from the screen that is shown and not from the path asked for, so the title still fits
  // after the fallback to the profile. Object.hasOwn ignores inherited names, so a path such as
  // "toString" falls back as well.
  const title = screens[shown]?.[0];
  // All tabs get their label, but only the shown one gets content; for the others children is
  // false, so their components are not mounted and load nothing.
  const items = Object.entries(screens).map(([key, [label, draw]]) => ({
    key,
    label,
    // Whoever comes to work for another organisation begins anew: what they had begun was for the former one.
    children: key === shown && <Fragment key={organizationId}>{draw()}</Fragment>,
  }));
  // A click on a tab only calls openScreen. The active tab moves when the router has changed the
  // address and a new active path comes in as a prop. For the polls of a profile named "Booth A"
  // the page's title becomes "Booth A: Polls".
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <PageTitle pageId={page?._id} title={title && `${profile.name}: ${title}`} />
      <Suspense>
        <Tabs items={items} activeKey={shown} destroyOnHidden onChange={openScreen} />
      </Suspense>
    </WidgetFrame>
  );
});

export default OrganizationSettingsWidget;
