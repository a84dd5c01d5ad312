import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { MAP_PARAMS } from "korvessa-ui/containers/widgets/full-map/constants";
import type { Community } from "korvessa-ui/contexts/community";
import type { RoutingState } from "korvessa-ui/router/reducer";
import { findRoute } from "korvessa-ui/router/routes";
import { isStepOnPage } from "korvessa-utilities/common/url/query-string-helper";
import { CONFIGS, DETAIL_LIST_MAPPING } from "korvessa-utilities/constants/system-pages";
import { HEIGHT_FIX_CLASS } from "korvessa-utilities/constants/widgets";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { getCookieNativeStaticScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";
import { useEffect } from "korvessa-vendor/react";

/** In an address: the back button of the page leads to where its reader came from. */
export const ENABLE_GO_BACK_PARAM = "enableGoBack";

type BackProps = Readonly<{
  appRouter: Pick<AppRouter, "getPathname" | "replace" | "goBack" | "history" | "routes">;
  routing: RoutingState;
  isPageFromNavigationRoot?: boolean;
}>;

type GoBackException = Readonly<{
  /** Any of these in the address's hash. */
  marks: readonly string[];
  goBack: (props: BackProps) => void;
}>;

/** The first that fits wins. */
const EXCEPTIONS: readonly GoBackException[] = [
  {
    marks: ["messageId"],
    goBack({ appRouter }) {
      if (isStepOnPage()) appRouter.goBack();
      else appRouter.replace((at) => at.reset(appRouter.getPathname().slice(1), { keepQuery: false }).value);
    },
  },
  { marks: [MAP_PARAMS.FromDetailPage, ENABLE_GO_BACK_PARAM], goBack: ({ appRouter }) => appRouter.goBack() },
];

export const getGoBackException = ({ routing }: Pick<BackProps, "routing">): GoBackException | undefined =>
  EXCEPTIONS.find(({ marks }) =>
    marks.some((mark) => routing.locationBeforeTransitions?.hash.includes(mark)),
  );

/** The page of the list to which a page of details belongs, else the address above. */
function goUp({ appRouter }: Pick<BackProps, "appRouter">): void {
  const type = findRoute(appRouter.routes, appRouter.getPathname())?.branch.at(-1)?.systemPageType;
  const list = Object.entries(DETAIL_LIST_MAPPING).find(([details]) => details === type)?.[1];
  appRouter.replace((at) => (list ? at.reset(CONFIGS[list].route) : at.moveUp()).value);
}

/** What a page's back button does. It never leaves the application. */
export const buildBackHandler =
  (props: BackProps) =>
  (event: Readonly<{ preventDefault: () => void }>): void => {
    event.preventDefault();
    const { appRouter, isPageFromNavigationRoot = false } = props;
    const exception = getGoBackException(props);
    if (exception) exception.goBack(props);
    else if (appRouter.history.length === 0 || isPageFromNavigationRoot) goUp(props);
    else appRouter.goBack();
  };

/** Whether the phone app, which holds all events of an account, offers the way back to their list. */
export function shouldShowGoToContainerLink({ community }: Readonly<{ community: Community }>): boolean {
  if (!isCordova() || community.isAccountContainer()) return false;
  const container = community.getContainer();
  if (!container?.isNativeAppEnabled()) return false;
  const own = getCookieNativeStaticScopeOrNull()?.communityId;
  return !own || own === container._id;
}

type PageProps = Readonly<{
  page?: Readonly<{ customSectionClassName?: string | null | undefined }> | null | undefined;
}>;

/** Keeps a page as high as the phone's screen, where its administrators have asked for it. */
export function useHeightFixStylesFromViewport({ page }: PageProps): void {
  const isFixed = isApp && (page?.customSectionClassName?.includes(HEIGHT_FIX_CLASS) ?? false);
  useEffect(() => {
    if (!isFixed) return undefined;
    document.documentElement.classList.add("app-height-fix");
    return () => document.documentElement.classList.remove("app-height-fix");
  }, [isFixed]);
}
