/*
 * Draws the bar at the top of a page on phones and holds the one piece of state behind its menu,
 * the pathname at which the menu was opened. Header, with its icon, and Navigation, with the menu
 * itself, both receive the isOpen derived from that state, and one toggle changes it for both.
 * Between them stands a row of controls for the page's subject, which is left out when there is
 * nothing to offer. The icon either toggles the menu or goes back, depending on the pathname, the
 * view and the routing state from the store.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { buildBackHandler, getGoBackException } from "korvessa-ui/components/widgets/helpers";
import { AttendeeControls } from "korvessa-ui/components/widgets/mobile-header/controls/attendee-controls";
import { OfSubject } from "korvessa-ui/components/widgets/mobile-header/controls/of-subject";
import { OrganizationControls } from "korvessa-ui/components/widgets/mobile-header/controls/organization-controls";
import { PrivateMeetingControls } from "korvessa-ui/components/widgets/mobile-header/controls/private-meeting-controls";
import { PublicMeetingControls } from "korvessa-ui/components/widgets/mobile-header/controls/public-meeting-controls";
import { Header } from "korvessa-ui/components/widgets/mobile-header/header";
import { Navigation } from "korvessa-ui/components/widgets/mobile-header/navigation";
import type { ToggleNavigation } from "korvessa-ui/components/widgets/mobile-header/navigation";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { Community } from "korvessa-ui/contexts/community";
import { useMeetingsFilesPermissions } from "korvessa-ui/hooks/use-meetings-file-permissions";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { memo, Suspense, useState } from "korvessa-vendor/react";

type Props = WidgetViewProps<"MobileHeader"> &
  Readonly<{
    title?: string;
    reconnect: () => void;
    isPreview?: boolean | undefined;
    widgetConfigId: string;
    /**
     * Navigation calls this with widgetConfigId when a link is followed, before the menu closes.
     */
    setActiveNavWidgetConfigId?: ((widgetConfigId: string) => void) | undefined;
    navLinks: readonly NavLink[];
    appRouter: AppRouter;
    /**
     * Comes from the store. It can rule out the menu icon by way of getGoBackException, and the
     * back handler works from it too.
     */
    routing: StoreState["routing"];
    community: Community;
    isLoggedIn: boolean;
    isMobile: boolean;
    /** The site's menu leads here. */
    isPageFromNavigationRoot: boolean;
    profile?: CurrentProfile | undefined;
    routeParams?: RouteParams | undefined;
    /** The way back to the other events of the phone app. */
    listOfEvents?: Community | undefined;
    showOfflineIndicator: boolean;
    showGlobalSearch: boolean;
    page?: Readonly<{ systemPageType?: SystemPageType | null | undefined }> | undefined;
    /** The reader may not see the page. */
    isRefused?: boolean | undefined;
    /** Whom the page shows. */
    recipientId?: string | undefined;
  }>;

/** The top bar of pages on phones: where one is, the menu or the way back, and what can be done here. */
function MobileHeader(props: Props) {
  // An absent title becomes empty text here. The default has to be passed on after the spread of
  // props below, or the undefined one would win.
  const { title = "", styleName, tagName, routeParams, community, profile, isLoggedIn } = props;
  const { appRouter, routing, isMobile, isPreview = false, isPageFromNavigationRoot } = props;
  const pathname = appRouter.getPathname();
  // The way back leads to another page while the menu is open: it does not cover that one.
  const [openAt, setOpenAt] = useState<string>();
  // Open state is derived, not stored: opened at "/people", the menu counts as open while the
  // pathname is "/people" and as closed at "/people/1", with no effect needed to reset it. Before
  // the first click openAt is undefined, which equals no pathname.
  const isOpen = openAt === pathname;
  // A hook, so it runs on every render, also on pages without a meetingId and for visitors; there
  // it is given undefined.
  const meetingFilesPermissions = useMeetingsFilesPermissions(routeParams?.["meetingId"]);

  // Takes the link first and the event second, so that one function serves the icon, the backdrop
  // and each link. The handler uses the isOpen of the render that made it: calling the same
  // handler twice sets the same state twice instead of toggling back.
  const buildToggleNavigationHandler: ToggleNavigation = (link) => (event) => {
    // A link with a custom URL keeps the browser's own behaviour. For anything else, the icon
    // included, the default is stopped if an event was handed over.
    if (!link?.route?.customUrl) event?.preventDefault();
    setOpenAt(isOpen ? undefined : pathname);
  };
  // One of these is enough for the menu to be in reach. On a phone at "/people/1", outside a
  // preview and not reached from the menu's root, none holds, so the icon leads back instead.
  const isTop = !isMobile || pathname === "/" || isPreview || isPageFromNavigationRoot;
  // An exception found in the routing state outweighs all of the above: even at "/" the icon then
  // goes back.
  const showNavigation = isTop && !getGoBackException({ routing });

  // What every control needs to decide whether it applies to this page; the two meeting controls
  // also get the permissions, the community and the profile.
  const about = { systemPageType: props.page?.systemPageType, routeParams, styleName };
  const meeting = { ...about, meetingFilesPermissions, community, profile };
  // Visitors are told how to take part in a session; all else is for members.
  const offered = isLoggedIn
    ? [
        OrganizationControls({ ...about, profile }),
        AttendeeControls({ ...about, recipientId: props.recipientId }),
        PublicMeetingControls(meeting),
        PrivateMeetingControls(meeting),
      ]
    : [PublicMeetingControls(meeting)];
  // The controls are called as functions rather than rendered as elements, so a falsy result can
  // be seen and dropped here. As elements they would all count, and the row would be drawn even
  // when empty. Whoever may not see the page is offered nothing.
  const controls = props.isRefused ? [] : offered.filter(Boolean);
  // Pages of one person, session or organisation have something to do there: its row is free before it comes.
  const isDetails = props.page?.systemPageType?.endsWith("_DETAILS");
  // Header and Navigation get all props first and the derived values after them, so the derived
  // ones take precedence. Each control has its own Suspense, so one that is still loading does not
  // hide its neighbours.
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} className={["mobile-header", isOpen && "expanded"]}>
      <Header
        {...props}
        title={title}
        isOpen={isOpen}
        showNavigation={showNavigation}
        onIconClick={
          showNavigation
            ? buildToggleNavigationHandler()
            : buildBackHandler({ appRouter, routing, isPageFromNavigationRoot })
        }
      />
      {controls.length > 0 && (
        <div {...styleName("actions", isDetails && "m-awaited")}>
          {controls.map((control, index) => (
            <Suspense key={index}>
              <OfSubject routeParams={routeParams}>{control}</OfSubject>
            </Suspense>
          ))}
        </div>
      )}
      <Navigation
        {...props}
        isOpen={isOpen}
        pathname={pathname}
        buildToggleNavigationHandler={buildToggleNavigationHandler}
      />
    </WidgetFrame>
  );
}

/**
 * The wrappers supply appRouter, routing and styleName. Since memo is innermost, it compares the
 * props after these were added: a change of routing redraws the bar, while a render from above
 * with equal props does not.
 */
export default compose(
  withAppRouter(),
  withReduxConnect(({ routing }: StoreState) => ({ routing })),
  styleNames(),
)(memo(MobileHeader));
