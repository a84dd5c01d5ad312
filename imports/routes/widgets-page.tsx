import { Ready } from "imports/routes/ready";
import { Missing } from "imports/routes/missing";
import { isEntrance, Refusal } from "imports/routes/refusal";
import type { StoredPage } from "imports/routes/use-stored-page";
import store from "imports/ui/store";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { getCollection } from "korvessa-platform/collection/registry";
import { bringStyles } from "korvessa-styles/styles/widgets/on-demand";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { subjectHeaders } from "korvessa-ui/components/widgets/page-header/subject-headers";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { bringContainers, isKnownWidget } from "korvessa-ui/containers/widgets/containers";
import "korvessa-ui/containers/widgets/frames";
import { Show } from "korvessa-ui/containers/widgets/show";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RouteParams } from "korvessa-ui/router/routes";
import "korvessa-vendor/fontawesome-free/index.css";
import "korvessa-vendor/fonts/index.css";
import { compose } from "korvessa-ui/util/compose/composer";
import { subscribeInitialData } from "korvessa-ui/util/subscribe-initial-data";
import { generateWidgetStyleType, WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import DEVICES from "korvessa-utilities/constants/devices";
import { CRUD } from "korvessa-utilities/constants/permissions";
import { isPageOffered } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { mayComeFromDevice } from "korvessa-utilities/lib/offline/offline";
import { lazy, useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

const StaticPage = lazy(() => import("imports/routes/static-page"));

/** The types of these widgets and of all that they hold, as far as they are for the reader's device. */
function typesIn(ids: readonly (string | undefined)[], isMobile: boolean): readonly string[] {
  const otherDevice = isMobile ? DEVICES.LAPTOP : DEVICES.MOBILE;
  const all = ids.flatMap((id) => (id ? WidgetUtils.getChildrenTreeIds(id) : []));
  return getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS)
    .find({ _id: { $in: all }, onlyForDevice: { $ne: otherDevice } })
    .map(({ widgetType }) => widgetType);
}

type Reader = Readonly<{ profile?: CurrentProfile; isLoggedIn: boolean }>;
type Place = StoredPage & Readonly<{ isMobile: boolean }>;

/** Whoever has the link of a mail can set a new password, also while they are signed in. */
const FOR_ALL: SystemPageType = "RECOVER_PASSWORD";

/** Whoever is signed in can sign out, also when they do not take part in the event, or no longer. */
const FOR_ALL_SIGNED_IN: SystemPageType = "LOGOUT";

/** What is seen at an address, with the types of all widgets in it. */
type Sight = Readonly<{ kind: "page" | "missing" | "refused"; types: readonly string[] }>;

/** What a reader sees, of the widgets that are known; nothing while they are on the way. */
function findSight(place: Place & Reader): Sight | "unkept" | undefined {
  const { community, page, layoutId, profile, isLoggedIn, isMobile } = place;
  const content = typesIn([page?.contentId], isMobile);
  const own = page?.customLayoutSections?.map(({ customLayoutSectionId }) => customLayoutSectionId) ?? [];
  const around = typesIn([layoutId, ...own], isMobile);
  const isComplete = around.length > 0 && (!page || content.length > 0);
  if (!isComplete && (!subscribeInitialData().ready() || mayComeFromDevice())) return undefined;
  // Whoever loses the connection in the first moments of a visit has nothing of the event on their device.
  if (around.length === 0) return "unkept";
  const known = (types: readonly string[]) => types.filter(isKnownWidget);
  if (!page || !isPageOffered(community, page)) return { kind: "missing", types: known(around) };
  const isAllowed =
    page.systemPageType === FOR_ALL ||
    (isLoggedIn && page.systemPageType === FOR_ALL_SIGNED_IN) ||
    getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
      communityId: community._id,
      source: profile,
      action: CRUD.READ,
      target: page,
    });
  if (!isAllowed) return { kind: "refused", types: known(around) };
  return { kind: "page", types: known([...around, ...content]) };
}

/** The root of a page has the style of the whole community, and with it the rules for all that is on the page. */
const Root = withWidgetData({ widgetComponentName: "RendererPage" })(Show);

type Props = Place & Reader & Readonly<{ routeParams: RouteParams }>;

/** A page as its community has built it, of widgets. */
function WidgetsPage(props: Props) {
  const { community, page, layoutId, profile, isLoggedIn, routeParams, pathname } = props;
  const [activeNavWidgetConfigId, setActiveNavWidgetConfigId] = useState<string>();
  const sight = useTracker(
    () => findSight(props),
    [community, page, layoutId, profile, isLoggedIn, pathname, props.isMobile],
  );
  const [seenPage, setSeenPage] = useState<StoredPage["page"]>();
  if (!sight) return <Delayed />;
  if (sight === "unkept")
    return (
      <>
        <Missing />
        <Ready />
      </>
    );
  const { kind, types } = sight;
  if (kind === "page" && seenPage !== page) setSeenPage(page);
  // The form stays, for those who have just signed in with it, until the next page is there.
  const isLeaving = kind === "refused" && isEntrance(page?.systemPageType) && seenPage?._id === page?._id;
  const subject = types.includes(WIDGETS.PAGE_HEADER) ? [page?.systemPageType ?? ""] : [];
  const code = [
    bringContainers(types),
    bringStyles(types.map(generateWidgetStyleType)),
    subjectHeaders.bring(subject),
  ];
  const coming = code.flatMap((arrival) => arrival ?? []);
  if (coming.length > 0) throw Promise.all(coming);
  const refusal = <Refusal systemPageType={page?.systemPageType} pathname={pathname} />;
  const notices: Readonly<Record<Sight["kind"], ReactNode>> = {
    page: page?.useStaticPage && page.html ? <StaticPage html={page.html} /> : undefined,
    missing: <Missing />,
    refused: isLeaving ? undefined : refusal,
  };
  return (
    <>
      <Root
        widgetConfigId={layoutId}
        communityId={community._id}
        community={community}
        page={page}
        pageId={page?._id}
        notice={notices[kind]}
        isRefused={kind === "refused"}
        active={props.active}
        routeParams={routeParams}
        store={store}
        activeNavWidgetConfigId={activeNavWidgetConfigId}
        setActiveNavWidgetConfigId={setActiveNavWidgetConfigId}
      />
      {isLeaving && refusal}
      <Ready />
    </>
  );
}

export default compose(currentPersonAware(), withDeviceData({ name: "WidgetsPage" }))(WidgetsPage);
