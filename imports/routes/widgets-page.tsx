import { Ready } from "imports/routes/ready";
import type { StoredPage } from "imports/routes/use-stored-page";
import store from "imports/ui/store";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { getCollection } from "korvessa-platform/collection/registry";
import { bringStyles } from "korvessa-styles/styles/widgets/on-demand";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { bringContainers, isKnownWidget } from "korvessa-ui/containers/widgets/containers";
import "korvessa-ui/containers/widgets/frames";
import { Show } from "korvessa-ui/containers/widgets/show";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RouteParams } from "korvessa-ui/router/routes";
import { subscribeInitialData } from "korvessa-ui/util/subscribe-initial-data";
import { generateWidgetStyleType, WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD } from "korvessa-utilities/constants/permissions";
import WIDGETS, { WIDGET_COLUMNS_KIND } from "korvessa-utilities/constants/widgets";
import { useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

/** They show nothing by themselves. */
const HOLDERS: readonly string[] = [WIDGETS.GROUP, WIDGETS.TABS, ...WIDGET_COLUMNS_KIND];

/** The types of these widgets and of all that they hold. */
function typesIn(ids: readonly (string | undefined)[]): readonly string[] {
  const all = ids.flatMap((id) => (id ? WidgetUtils.getChildrenTreeIds(id) : []));
  return getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS)
    .find({ _id: { $in: all } })
    .map(({ widgetType }) => widgetType);
}

type Reader = Readonly<{ profile?: CurrentProfile }>;
type Place = StoredPage & Readonly<{ hasPlainScreen: boolean }>;

/**
 * The types of the widgets with which a page is shown: none when its plain screen serves its reader better, nothing
 * while the widgets are on the way. A page that has no plain screen is shown as far as its widgets are known.
 */
function findShownTypes({ community, page, layoutId, hasPlainScreen, profile }: Place & Reader) {
  const content = typesIn([page.contentId]);
  const own = page.customLayoutSections?.map(({ customLayoutSectionId }) => customLayoutSectionId) ?? [];
  const around = typesIn([layoutId, ...own]);
  if (content.length === 0 || around.length === 0) return subscribeInitialData().ready() ? [] : undefined;
  const known = content.filter((type) => !HOLDERS.includes(type) && isKnownWidget(type));
  const all = [...content, ...around];
  const isWorthIt = known.length > 0 && (!hasPlainScreen || all.every(isKnownWidget));
  const isAllowed = getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
    communityId: community._id,
    source: profile,
    action: CRUD.READ,
    target: page,
  });
  return isWorthIt && isAllowed ? all.filter(isKnownWidget) : [];
}

/** The root of a page has the style of the whole community, and with it the rules for all that is on the page. */
const Root = withWidgetData({ widgetComponentName: "RendererPage" })(Show);

type Props = Place & Reader & Readonly<{ routeParams: RouteParams; plainScreen: ReactNode }>;

/** A page as its community has built it, of widgets; else the plain screen. */
function WidgetsPage(props: Props) {
  const { community, page, layoutId, hasPlainScreen, profile, routeParams, plainScreen } = props;
  const [activeNavWidgetConfigId, setActiveNavWidgetConfigId] = useState<string>();
  const types = useTracker(
    () => findShownTypes({ community, page, layoutId, hasPlainScreen, profile }),
    [community, page, layoutId, hasPlainScreen, profile],
  );
  if (!types) return <Delayed />;
  if (types.length === 0) return plainScreen;
  const code = [bringContainers(types), bringStyles(types.map(generateWidgetStyleType))];
  const coming = code.flatMap((arrival) => arrival ?? []);
  if (coming.length > 0) throw Promise.all(coming);
  return (
    <>
      <Root
        widgetConfigId={layoutId}
        communityId={community._id}
        community={community}
        page={page}
        pageId={page._id}
        routeParams={routeParams}
        store={store}
        activeNavWidgetConfigId={activeNavWidgetConfigId}
        setActiveNavWidgetConfigId={setActiveNavWidgetConfigId}
      />
      <Ready />
    </>
  );
}

export default currentPersonAware()(WidgetsPage);
