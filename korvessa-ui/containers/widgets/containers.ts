import type { Collections } from "korvessa-platform/collection/registry";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { AppStore } from "korvessa-ui/store-state";
import { LazyModules } from "korvessa-utilities/common/code-bundle";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { WidgetType } from "korvessa-utilities/constants/widgets";
import type { JSXElementConstructor, ReactNode, RefObject } from "korvessa-vendor/react";

/** What every widget of a page is given by the one around it. */
export type WidgetPlace = Readonly<{
  widgetConfigId: string;
  widgetType?: string | undefined;
  widgetConfig?: Collections["widgetConfigs"]["record"] | undefined;
  communityId?: string | undefined;
  /** Shows the phone's layout. */
  isMobile?: boolean | undefined;
  page?: Collections["pages"]["record"] | undefined;
  pageId?: string | undefined;
  routeParams?: RouteParams | undefined;
  store?: AppStore | undefined;
  /** Stands in a layout in place of the page's content. */
  notice?: ReactNode;
  /** The reader may not see the page: what stands around its content offers nothing for it either. */
  isRefused?: boolean | undefined;
  /** Marks, inside a page, the part of it that its address means. */
  active?: string | undefined;
  /** The element around the page's own content. */
  groupWrapRef?: RefObject<HTMLElement | null> | undefined;
  /** The menu whose link was followed last; menus tell it. */
  activeNavWidgetConfigId?: string | undefined;
  setActiveNavWidgetConfigId?: ((widgetConfigId: string) => void) | undefined;
  /** The ids of the widgets around it. */
  openIds?: readonly string[] | undefined;
  children?: ReactNode;
}>;

export type WidgetContainer = JSXElementConstructor<WidgetPlace>;

type Load = () => Promise<Readonly<{ default: WidgetContainer }>>;

/** The container of each type of widget. Its code comes with the first widget of the type. */
const CONTAINERS: Readonly<Partial<Record<WidgetType, Load>>> = {
  [WIDGETS.BANNER_AD]: () => import("korvessa-ui/containers/widgets/banner-ad/banner-ad"),
  [WIDGETS.BUTTON]: () => import("korvessa-ui/containers/widgets/button/button"),
  [WIDGETS.BUTTON_BAR_NAV]: () => import("korvessa-ui/containers/widgets/button-bar-nav/button-bar-nav"),
  [WIDGETS.BUTTONS_NAVIGATION]: () =>
    import("korvessa-ui/containers/widgets/buttons-navigation/buttons-navigation"),
  [WIDGETS.CAMPAIGN_DETAILS]: () =>
    import("korvessa-ui/containers/widgets/campaign-details/campaign-details"),
  [WIDGETS.CAMPAIGNS_GALLERY]: () =>
    import("korvessa-ui/containers/widgets/campaigns-gallery/campaigns-gallery"),
  [WIDGETS.CONTACT]: () => import("korvessa-ui/containers/widgets/contact/contact"),
  [WIDGETS.CTA_BAR]: () => import("korvessa-ui/containers/widgets/cta-bar/cta-bar"),
  [WIDGETS.DESKTOP_HEADER]: () => import("korvessa-ui/containers/widgets/desktop-header/desktop-header"),
  [WIDGETS.LOGO]: () => import("korvessa-ui/containers/widgets/logo/logo"),
  [WIDGETS.NAVIGATION]: () => import("korvessa-ui/containers/widgets/navigation/navigation"),
  [WIDGETS.PAGE_HEADER]: () => import("korvessa-ui/containers/widgets/page-header/page-header"),
  [WIDGETS.FILES_LIST]: () => import("korvessa-ui/containers/widgets/files-list/files-list"),
  [WIDGETS.FULL_MAP]: () => import("korvessa-ui/containers/widgets/full-map/full-map"),
  [WIDGETS.PREVIEW_MAP]: () => import("korvessa-ui/containers/widgets/preview-map/preview-map"),
  [WIDGETS.ATTRIBUTE]: () => import("korvessa-ui/containers/widgets/attribute/attribute"),
  [WIDGETS.ATTRIBUTES_GROUP]: () =>
    import("korvessa-ui/containers/widgets/attributes-group/attributes-group"),
  [WIDGETS.ATTENDEES_LIST]: () => import("korvessa-ui/containers/widgets/attendees-list/attendees-list"),
  [WIDGETS.ORGANIZATIONS_GALLERY]: () =>
    import("korvessa-ui/containers/widgets/organizations-gallery/organizations-gallery"),
  [WIDGETS.ORGANIZATION_DETAIL]: () =>
    import("korvessa-ui/containers/widgets/organization-detail/organization-detail"),
  [WIDGETS.ORGANIZATION_HEADER_BANNER]: () =>
    import("korvessa-ui/containers/widgets/organization-header-banner/organization-header-banner"),
  [WIDGETS.ORGANIZATION_SETTINGS]: () =>
    import("korvessa-ui/containers/widgets/organization-settings/organization-settings"),
  [WIDGETS.ORGANIZATIONS_LIST]: () =>
    import("korvessa-ui/containers/widgets/organizations-list/organizations-list"),
  [WIDGETS.PEOPLE]: () => import("korvessa-ui/containers/widgets/people/people"),
  [WIDGETS.PEOPLE_GALLERY]: () => import("korvessa-ui/containers/widgets/people-gallery/people-gallery"),
  [WIDGETS.MEETING_DETAILS]: () => import("korvessa-ui/containers/widgets/meeting-details/meeting-details"),
  [WIDGETS.MEETINGS_GALLERY]: () =>
    import("korvessa-ui/containers/widgets/meetings-gallery/meetings-gallery"),
  [WIDGETS.MEETINGS_LIST]: () => import("korvessa-ui/containers/widgets/meetings-list/meetings-list"),
  [WIDGETS.MESSAGES_LIST]: () => import("korvessa-ui/containers/widgets/messages-list/messages-list"),
  [WIDGETS.MEETING_SETTINGS]: () =>
    import("korvessa-ui/containers/widgets/meeting-settings/meeting-settings"),
  [WIDGETS.MOBILE_HEADER]: () => import("korvessa-ui/containers/widgets/mobile-header/mobile-header"),
  [WIDGETS.GAME_ACTIVITIES]: () => import("korvessa-ui/containers/widgets/game-activities/game-activities"),
  [WIDGETS.GAME_INSTRUCTIONS]: () =>
    import("korvessa-ui/containers/widgets/game-instructions/game-instructions"),
  [WIDGETS.GAME_LEADERBOARD]: () =>
    import("korvessa-ui/containers/widgets/game-leaderboard/game-leaderboard"),
  [WIDGETS.SCORE_ACTIVITIES]: () =>
    import("korvessa-ui/containers/widgets/score-activities/score-activities"),
  [WIDGETS.ABOUT_APP]: () => import("korvessa-ui/containers/widgets/about-app/about-app"),
  [WIDGETS.MY_QR_CODE]: () => import("korvessa-ui/containers/widgets/my-qr-code/my-qr-code"),
  [WIDGETS.PROMPT]: () => import("korvessa-ui/containers/widgets/prompt/prompt"),
  [WIDGETS.SCANNER]: () => import("korvessa-ui/containers/widgets/scanner/scanner"),
  [WIDGETS.SYSTEM_CHECK]: () => import("korvessa-ui/containers/widgets/system-check/system-check"),
  [WIDGETS.NOTIFICATIONS]: () => import("korvessa-ui/containers/widgets/notifications/notifications"),
  [WIDGETS.PERSON_EDIT]: () => import("korvessa-ui/containers/widgets/person-edit/person-edit"),
  [WIDGETS.RECOVER_PASSWORD]: () =>
    import("korvessa-ui/containers/widgets/recover-password/recover-password"),
  [WIDGETS.REGISTRATION]: () => import("korvessa-ui/containers/widgets/registration/registration"),
  [WIDGETS.SIGN_IN]: () => import("korvessa-ui/containers/widgets/sign-in/sign-in"),
  [WIDGETS.NEW_PRV_MEETING]: () => import("korvessa-ui/containers/widgets/new-prv-meeting/new-prv-meeting"),
  [WIDGETS.CUSTOM_HTML]: () => import("korvessa-ui/containers/widgets/custom-html/custom-html"),
  [WIDGETS.DOCUMENTS_GALLERY]: () =>
    import("korvessa-ui/containers/widgets/documents-gallery/documents-gallery"),
  [WIDGETS.EMBED_VIDEO]: () => import("korvessa-ui/containers/widgets/embed-video/embed-video"),
  [WIDGETS.EVENT_PICKER]: () => import("korvessa-ui/containers/widgets/event-picker/event-picker"),
  [WIDGETS.FACEBOOK_PAGE]: () => import("korvessa-ui/containers/widgets/facebook-page/facebook-page"),
  [WIDGETS.FACEBOOK_POST]: () => import("korvessa-ui/containers/widgets/facebook-post/facebook-post"),
  [WIDGETS.FEATURE]: () => import("korvessa-ui/containers/widgets/feature/feature"),
  [WIDGETS.GENERIC_LIST]: () => import("korvessa-ui/containers/widgets/generic-list/generic-list"),
  [WIDGETS.HERO]: () => import("korvessa-ui/containers/widgets/hero/hero"),
  [WIDGETS.HTML_COLUMNS]: () => import("korvessa-ui/containers/widgets/html-columns/html-columns"),
  [WIDGETS.ICON]: () => import("korvessa-ui/containers/widgets/icon/icon"),
  [WIDGETS.IMAGE]: () => import("korvessa-ui/containers/widgets/image/image"),
  [WIDGETS.INSTAGRAM_POST]: () => import("korvessa-ui/containers/widgets/instagram-post/instagram-post"),
  [WIDGETS.JOIN_TRADE_SHOW_BUTTON]: () =>
    import("korvessa-ui/containers/widgets/join-trade-show-button/join-trade-show-button"),
  [WIDGETS.LINKS]: () => import("korvessa-ui/containers/widgets/links/links"),
  [WIDGETS.PHOTO]: () => import("korvessa-ui/containers/widgets/photo/photo"),
  [WIDGETS.SEPARATOR]: () => import("korvessa-ui/containers/widgets/separator/separator"),
  [WIDGETS.SURVEY]: () => import("korvessa-ui/containers/widgets/survey/survey"),
  [WIDGETS.SURVEY_RESULTS]: () => import("korvessa-ui/containers/widgets/survey-results/survey-results"),
  [WIDGETS.TABLE]: () => import("korvessa-ui/containers/widgets/table/table"),
  [WIDGETS.TABS]: () => import("korvessa-ui/containers/widgets/tabs/tabs"),
  [WIDGETS.TEXT]: () => import("korvessa-ui/containers/widgets/text/text"),
  [WIDGETS.TEXT_HEADING]: () => import("korvessa-ui/containers/widgets/text/text"),
  [WIDGETS.TWITTER_TIMELINE]: () =>
    import("korvessa-ui/containers/widgets/twitter-timeline/twitter-timeline"),
  [WIDGETS.UPCOMING_MEETINGS]: () =>
    import("korvessa-ui/containers/widgets/upcoming-meetings/upcoming-meetings"),
  [WIDGETS.WALL_IO]: () => import("korvessa-ui/containers/widgets/wall-io/wall-io"),
  [WIDGETS.ZEMLO_WEBINAR]: () => import("korvessa-ui/containers/widgets/zemlo-webinar/zemlo-webinar"),
};

const lazyContainers = new LazyModules(CONTAINERS);

/** Hands in the containers of what stands around other widgets: they come with the page, see `frames`. */
export const provideContainers = (containers: Readonly<Record<string, WidgetContainer>>): void =>
  lazyContainers.provide(containers);

export const isKnownWidget = (type: string): boolean => lazyContainers.has(type);

/**
 * Fetches the containers of these types in one go; answers nothing when all are there. A page that knows its widgets
 * need not wait until each is drawn. What could not be fetched is left to its own widget, which says so.
 */
export const bringContainers = (types: Iterable<string>): Promise<unknown> | undefined =>
  lazyContainers.bring(types);

/**
 * The container of a type; nothing when there is none. While its code is on the way, the promise of its arrival is
 * thrown: the `Suspense` around the widget waits for it.
 */
export const findContainer = (type: string): WidgetContainer | undefined => lazyContainers.find(type);
