import { table, type ValueOf } from "./table";

/**
 * Every widget type with the text that widget configurations store in `widgetType`.
 * The texts also name default factories, style types and CSS classes, so none ever changes.
 * `PHOTO_FLAT` and `PHOTO_CAROUSEL` are kinds of photo widget, stored in `photoType`.
 */
const WIDGETS = table({
  ABOUT_APP: "AboutApp",
  ATTENDEES_LIST: "AttendeesList",
  ATTRIBUTE: "Attribute",
  ATTRIBUTES_GROUP: "AttributesGroup",
  BANNER_AD: "BannerAd",
  BUTTON: "Button",
  BUTTON_BAR_NAV: "ButtonBarNav",
  BUTTONS_NAVIGATION: "ButtonsNavigation",
  CAMPAIGN_DETAILS: "CampaignDetails",
  CAMPAIGNS_GALLERY: "CampaignsGallery",
  CONTACT: "Contact",
  CONTENT_ONLY_LAYOUT: "ContentOnlyLayout",
  CTA_BAR: "CtaBar",
  CUSTOM_HTML: "CustomHtml",
  DESKTOP_HEADER: "DesktopHeader",
  DOCUMENTS_GALLERY: "DocumentsGallery",
  EMBED_VIDEO: "EmbedVideo",
  EVENT_PICKER: "EventPicker",
  FACEBOOK_PAGE: "FacebookPage",
  FACEBOOK_POST: "FacebookPost",
  FEATURE: "Feature",
  FILES_LIST: "FilesList",
  FULL_MAP: "FullMap",
  GAME_ACTIVITIES: "GameActivities",
  GAME_INSTRUCTIONS: "GameInstructions",
  GAME_LEADERBOARD: "GameLeaderboard",
  GENERIC_LIST: "GenericList",
  GROUP: "Group",
  GROUP_AGENDA: "GroupAgenda",
  GROUP_COLUMNS: "GroupColumns",
  GROUP_CONTENT: "GroupContent",
  GROUP_FOOTER: "GroupFooter",
  GROUP_HEADER: "GroupHeader",
  GROUP_STICKY_FOOTER: "GroupStickyFooter",
  HERO: "Hero",
  HTML_COLUMNS: "HtmlColumns",
  ICON: "Icon",
  IMAGE: "Image",
  INSTAGRAM_POST: "InstagramPost",
  JOIN_TRADE_SHOW_BUTTON: "JoinTradeShowButton",
  LAYOUTS: "Layouts",
  LINKS: "Links",
  LIST_LAYOUT: "ListLayout",
  LOGO: "Logo",
  MEETING_DETAILS: "MeetingDetails",
  MEETING_SETTINGS: "MeetingSettings",
  MEETINGS_GALLERY: "MeetingsGallery",
  MEETINGS_LIST: "MeetingsList",
  MESSAGES_LIST: "MessagesList",
  MOBILE_HEADER: "MobileHeader",
  MY_QR_CODE: "MyQrCode",
  NAVIGATION: "Navigation",
  NEW_PRV_MEETING: "NewPrvMeeting",
  NOTIFICATIONS: "Notifications",
  ORGANIZATION_DETAIL: "OrganizationDetail",
  ORGANIZATION_HEADER_BANNER: "OrganizationHeaderBanner",
  ORGANIZATION_SETTINGS: "OrganizationSettings",
  ORGANIZATIONS_GALLERY: "OrganizationsGallery",
  ORGANIZATIONS_LIST: "OrganizationsList",
  PAGE_HEADER: "PageHeader",
  PAGE_LAYOUT: "PageLayout",
  PAGE_LAYOUT_DOUBLE_FOOTER: "PageLayoutDoubleFooter",
  PAGE_LAYOUT_STICKY_FOOTER: "PageLayoutStickyFooter",
  PEOPLE: "People",
  PEOPLE_GALLERY: "PeopleGallery",
  PERSON_EDIT: "PersonEdit",
  PHOTO: "Photo",
  PHOTO_CAROUSEL: "Carousel",
  PHOTO_FLAT: "Flat",
  PREVIEW_MAP: "PreviewMap",
  PROMPT: "Prompt",
  RECOVER_PASSWORD: "RecoverPassword",
  REGISTRATION: "Registration",
  SCANNER: "Scanner",
  SCORE_ACTIVITIES: "ScoreActivities",
  SEPARATOR: "Separator",
  SIGN_IN: "SignIn",
  SURVEY: "Survey",
  SURVEY_RESULTS: "SurveyResults",
  SYSTEM_CHECK: "SystemCheck",
  TABLE: "Table",
  TABS: "Tabs",
  TEXT: "Text",
  TEXT_HEADING: "TextHeading",
  TWITTER_TIMELINE: "TwitterTimeline",
  UPCOMING_MEETINGS: "UpcomingMeetings",
  WALL_IO: "WallIo",
  ZEMLO_WEBINAR: "ZemloWebinar",
});
export default WIDGETS;

export type WidgetType = ValueOf<typeof WIDGETS>;

/** Page layouts: the widget right under a site's layouts root that frames a page. */
export const LAYOUT_KIND: readonly string[] = table([
  WIDGETS.PAGE_LAYOUT,
  WIDGETS.PAGE_LAYOUT_STICKY_FOOTER,
  WIDGETS.PAGE_LAYOUT_DOUBLE_FOOTER,
  WIDGETS.LIST_LAYOUT,
  WIDGETS.CONTENT_ONLY_LAYOUT,
]);

/** Rows of column groups: the plain row and the sections of a page layout. */
export const WIDGET_COLUMNS_KIND: readonly string[] = table([
  WIDGETS.GROUP_COLUMNS,
  WIDGETS.GROUP_HEADER,
  WIDGETS.GROUP_CONTENT,
  WIDGETS.GROUP_FOOTER,
  WIDGETS.GROUP_STICKY_FOOTER,
  WIDGETS.GROUP_AGENDA,
]);

/** Widgets that own navigation links. */
export const WIDGET_NAVIGATION_KIND: readonly string[] = table([
  WIDGETS.DESKTOP_HEADER,
  WIDGETS.MOBILE_HEADER,
  WIDGETS.NAVIGATION,
  WIDGETS.BUTTON_BAR_NAV,
  WIDGETS.BUTTONS_NAVIGATION,
]);

/** Widgets that show custom attributes. */
export const ATTRIBUTE_KIND: readonly string[] = table([WIDGETS.ATTRIBUTE, WIDGETS.ATTRIBUTES_GROUP]);

/** Calls to action of list items and features; each value is the CSS class of the element. */
export const CTA_TYPES = table({ BUTTON: "btn", LINK: "link", NONE: "none" });

export const CTA_BAR_LAYOUTS = table({ LEFT: "m-left", CENTER: "m-center" });
export const FEATURE_LAYOUTS = table({ LEFT: "m-left", CENTER: "m-center", RIGHT: "m-right" });
export const HERO_LAYOUTS = table({ LARGE: "m-large", FIT: "m-fit" });
export const HERO_CTA_TYPES = table({ BUTTON: "m-button", NONE: "m-none" });

export const PAGE_HEADER_LAYOUTS = table({ LEFT: "m-left", CENTER: "m-center", RIGHT: "m-right" });
export const PAGE_HEADER_SIZES = table({ SMALL: "m-small", REGULAR: "m-regular", LARGE: "m-large" });

export const GRAPHIC_TYPES = table({
  ICON: "icon",
  IMAGE: "image",
  THUMBNAIL_PREVIEW: "thumbnail-preview",
});

/** Written into the list's class as "m-" and the value. */
export const GENERIC_LIST_LAYOUT_TYPES = table({ LEFT: "left", CENTER: "center", RIGHT: "right" });
export const GENERIC_LIST_DEFAULT_LAYOUT_TYPE = GENERIC_LIST_LAYOUT_TYPES.CENTER;

/** Each value is a class of the list by itself. */
export const GENERIC_LIST_ITEMS_PER_ROW = table({
  ONE: "m-per-row-1",
  TWO: "m-per-row-2",
  THREE: "m-per-row-3",
  FOUR: "m-per-row-4",
});

/** Size classes of the icon font. */
export const GENERIC_LIST_ICON_SIZE = table({
  SMALL: "fa-sm",
  NORMAL: "fa-1x",
  LARGE: "fa-2x",
  XLARGE: "fa-3x",
});

// The four values of a navigation button stand side by side in one class list, hence their prefixes.
export const BUTTON_NAVIGATION_LAYOUT_TYPES = table({
  LEFT: "m-layout-left",
  CENTER: "m-layout-center",
  RIGHT: "m-layout-right",
});
export const BUTTON_NAVIGATION_GRAPHIC_SIZE_TYPES = table({
  ORIGINAL: "m-graphic-original",
  SMALL: "m-graphic-small",
  MEDIUM: "m-graphic-medium",
  LARGE: "m-graphic-large",
});
export const BUTTON_NAVIGATION_DECORATION_TYPES = table({
  NONE: "m-decoration-none",
  CIRCLE: "m-decoration-circle",
  SQUARE: "m-decoration-square",
});
export const BUTTON_NAVIGATION_SHAPE_TYPES = table({
  CUSTOM: "m-shape-custom",
  SQUARE: "m-shape-square",
  CIRCLE: "m-shape-circle",
});

/** Written into each person tile's class as "m-" and the value. */
export const PEOPLE_GALLERY_LAYOUT_TYPES = table({ LEFT: "left", CENTER: "center" });
export const PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE = PEOPLE_GALLERY_LAYOUT_TYPES.CENTER;

/** Written into the gallery's class as "m-" and the value. */
export const PEOPLE_GALLERY_ITEMS_PER_ROW = table({
  ONE: "per-row-1",
  TWO: "per-row-2",
  THREE: "per-row-3",
  FOUR: "per-row-4",
});

const SIZES = table({ XSMALL: "xsmall", SMALL: "small", MEDIUM: "medium", LARGE: "large", XLARGE: "xlarge" });
export const PEOPLE_GALLERY_ITEM_SIZES = SIZES;
export const PEOPLE_GALLERY_PHOTO_SIZES = SIZES;

/** The box in pixels to which a portrait is cropped, by photo size: twice the drawn size, for sharp screens. */
export const PEOPLE_GALLERY_PHOTO_DIMENSIONS = table({
  [SIZES.XSMALL]: { width: 80, height: 80 },
  [SIZES.SMALL]: { width: 120, height: 120 },
  [SIZES.MEDIUM]: { width: 200, height: 200 },
  [SIZES.LARGE]: { width: 300, height: 300 },
  [SIZES.XLARGE]: { width: 400, height: 400 },
});

export const PEOPLE_GALLERY_NAME_PARTS = table({
  FIRST_NAME: "firstName",
  LAST_NAME: "lastName",
  TITLE: "title",
});

/** The field of a widget's configuration whose text names the widget in the page editor. */
export const WIDGET_NAME_TO_ATTRIBUTE_MAP: Readonly<Record<string, string>> = table({
  [WIDGETS.BUTTON]: "label",
  [WIDGETS.CONTACT]: "venueName",
  [WIDGETS.CTA_BAR]: "heading",
  [WIDGETS.FEATURE]: "heading",
  [WIDGETS.HERO]: "headline",
  [WIDGETS.TEXT]: "value",
  [WIDGETS.TEXT_HEADING]: "value",
});

/** A stored widget name has room for 100 characters. */
export const WIDGET_NAME_TRUNCATE_LENGTH = 50;

/** Among a page's section classes, it makes the page fill the phone's viewport. */
export const HEIGHT_FIX_CLASS = "m-height-fix";

type CustomLayoutSection = Readonly<{ mainLayoutSectionId?: string; customLayoutSectionId?: string }>;

/** The widget configuration that renders a layout section on a page: the page's own copy, else the shared one. */
export const getCustomOrMainLayoutSectionId = (
  page: Readonly<{ customLayoutSections?: readonly CustomLayoutSection[] | null }>,
  layoutSectionId: string,
): string =>
  page.customLayoutSections?.find((section) => section.mainLayoutSectionId === layoutSectionId)
    ?.customLayoutSectionId ?? layoutSectionId;
