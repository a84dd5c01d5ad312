/*
 * Works out what the phone header shows: its title, the connection state, whether the page is one
 * of the menu's own, and a link to the list of events. Menu, community and store values are
 * gathered by the composers first, and withPlace turns them into the header's props.
 */
import { getRouteFromNavLink } from "korvessa-ui/components/shared/nav-link";
import { shouldShowGoToContainerLink } from "korvessa-ui/components/widgets/helpers";
import MobileHeader from "korvessa-ui/components/widgets/mobile-header/mobile-header";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { withIsPreview } from "korvessa-ui/composers/with-is-preview";
import { withMenu } from "korvessa-ui/composers/with-nav-links-data/with-menu";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { bringNativeApp } from "korvessa-ui/containers/widgets/shared/with-native-app";
import { widget } from "korvessa-ui/containers/widgets/widget";
import type { Community } from "korvessa-ui/contexts/community";
import { useIsConnected } from "korvessa-ui/hooks/use-is-connected";
import { useSubjectName } from "korvessa-ui/hooks/use-subject-name";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import type NavLink from "korvessa-collections/models/nav-link";

/** Where the phone app that holds all events of an account lists them; nothing in the app of a single event. */
function findListOfEvents(community: Community): Community | undefined {
  // Leaves before subscribing in a browser, and also in the container itself, which has no list
  // above it.
  if (!isCordova() || community.isAccountContainer()) return undefined;
  const { accountId } = community;
  subscribe("communities/communities#bySearch", { accountId, type: COMMUNITY_TYPES.ACCOUNT_CONTAINER.value });
  // The container may not have arrived yet, so both uses below allow for its absence.
  const container = community.getContainer();
  if (container) bringNativeApp(container._id);
  // The native app is told of the container even when the link to it is not to be shown.
  return shouldShowGoToContainerLink({ community }) ? container : undefined;
}

/**
 * Until the router has a location, the path counts as "/".
 */
const mapState = ({ meta, routing }: StoreState) => ({
  pageMeta: meta.get("page"),
  pathname: routing.locationBeforeTransitions?.pathname ?? "/",
});

type Needed = Pick<WidgetPlace, "page" | "routeParams"> &
  ReturnType<typeof mapState> &
  Readonly<{ community: Community; navLinks: readonly NavLink[] }>;

const withPlace = adds("withPlace", (props: Needed) => {
  const { community, page, routeParams, pageMeta, pathname, navLinks } = props;
  const { isConnected, reconnect } = useIsConnected();
  const subject = useSubjectName(routeParams);
  // The store may still hold the title of another page. With meta of page "a" while page "b" is
  // shown, ownTitle is undefined and the title falls back to the name of "b", unless the route has
  // a subject.
  const ownTitle = pageMeta?.id === page?._id ? pageMeta?.title : undefined;
  return {
    title: subject || ownTitle || (page?.name ?? ""),
    reconnect,
    showOfflineIndicator: !isConnected,
    // Every list that can be searched has its field in view, right below the header.
    showGlobalSearch: false,
    isPageFromNavigationRoot: navLinks.some((link) => getRouteFromNavLink(link) === pathname),
    recipientId: routeParams?.["personId"],
    listOfEvents: useTracker(() => findListOfEvents(community), [community]),
  };
});

/**
 * withPlace stands last because it reads community, navLinks, pageMeta and pathname, which the
 * composers before it supply.
 */
export default compose(
  widget("MobileHeader"),
  communityAware({ callerName: "mobileHeaderContainer" }),
  withMenu(),
  withIsPreview,
  withReduxConnect(mapState),
  withPlace,
)(MobileHeader);
