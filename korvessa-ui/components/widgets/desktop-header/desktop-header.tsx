/*
 * Draws the header as two bands: a strip with the system check, support and the reader's sign-in
 * or account, and below it the logo with the event's menu. It fetches nothing itself but sorts out
 * from its props who is reading and which parts they get. One styleName is handed down to the
 * parts that take it, so they share this widget's class names. AdminControls, Navigation and
 * UserLoggedIn get no community from here, since their own wrappers are communityAware; SignIn has
 * no such wrapper and is given it.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { Image } from "korvessa-ui/components/image/image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { SupportButton } from "korvessa-ui/components/shared/support-button";
import { SystemCheckNotifier } from "korvessa-ui/components/system-check/system-check-notifier";
import AdminControls from "korvessa-ui/components/widgets/desktop-header/admin-controls";
import Navigation from "korvessa-ui/components/widgets/desktop-header/navigation";
import { OfflineIndicator } from "korvessa-ui/components/widgets/desktop-header/offline-indicator";
import SignIn from "korvessa-ui/components/widgets/desktop-header/sign-in";
import UserLoggedIn from "korvessa-ui/components/widgets/desktop-header/user-logged-in";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { AdminBarContext } from "korvessa-ui/contexts/admin-bar";
import type { Community } from "korvessa-ui/contexts/community";
import type { RouteParams } from "korvessa-ui/router/routes";
import { useContext } from "korvessa-vendor/react";

/**
 * tagName and style are left out because the markup below is a plain section and does not go
 * through WidgetFrame.
 */
type Props = Omit<WidgetViewProps<"DesktopHeader">, "tagName" | "style"> &
  Readonly<{
    /**
     * Picks the links of the main menu. Those of the account menu hang on another id,
     * accountWidgetConfigId in widgetConfig.
     */
    widgetConfigId: string;
    community: Community;
    logoUrl?: string | undefined;
    page?: Collections["pages"]["record"] | undefined;
    routeParams?: RouteParams | undefined;
    isAdmin: boolean;
    isKorvessaAdmin: boolean;
    isLoggedIn: boolean;
    isMobile: boolean;
  }>;

/** The head of a site's pages on wide screens: a strip about the reader, and below it the event with its menu. */
function DesktopHeader(props: Props) {
  const { styleName, community, logoUrl, page, routeParams, widgetConfig, widgetConfigId } = props;
  const { isAdmin, isKorvessaAdmin, isLoggedIn, isMobile } = props;
  const hasAdminBar = useContext(AdminBarContext);
  // The controls stay away where an admin bar is already there, so that the two do not show
  // together. A signed-in administrator on a wide screen gets them when hasAdminBar is falsy;
  // either kind of administrator will do.
  const hasControls = isLoggedIn && !isMobile && (isAdmin || isKorvessaAdmin) && !hasAdminBar;
  // May be unset. A signed-in reader then sees neither the sign-in button nor an account menu, as
  // the two conditions below do not cover that case.
  const { accountWidgetConfigId } = widgetConfig;
  return (
    <section {...styleName("section")}>
      <div {...styleName("topStrip")}>
        <div {...styleName("container")}>
          <SystemCheckNotifier />
          {hasControls && (
            <AdminControls
              page={page}
              routeParams={routeParams}
              styleName={styleName}
              isKorvessaAdmin={isKorvessaAdmin}
            />
          )}
          <SupportButton
            className="topStrip_help"
            label={
              <>
                <Icon name="fas fa-question-square" /> Need help? Get support
              </>
            }
          />
          <div className="topStrip_user">
            <OfflineIndicator styleName={styleName} />
            {!isLoggedIn && <SignIn styleName={styleName} community={community} />}
            {isLoggedIn && accountWidgetConfigId && (
              <UserLoggedIn styleName={styleName} widgetConfigId={accountWidgetConfigId} />
            )}
          </div>
        </div>
      </div>
      <div {...styleName("header")}>
        <div {...styleName("container")}>
          <AppLink to="/" {...styleName("logo")}>
            {logoUrl ? <Image src={logoUrl} alt={community.name} /> : community.name}
          </AppLink>
          <Navigation widgetConfigId={widgetConfigId} styleName={styleName} />
        </div>
      </div>
    </section>
  );
}

export default styleNames()(DesktopHeader);
