/**
 * The schema of every widget under the type that its configurations store, and of every kind of photo widget
 * under its `photoType`. Nothing else is exported here: the collection attaches all of them.
 */
export { default as Attribute } from "korvessa-schema/models/widget-configs/attribute";
export { default as BannerAd } from "korvessa-schema/models/widget-configs/banner-ad";
export { default as Button } from "korvessa-schema/models/widget-configs/button";
export { default as ButtonsNavigation } from "korvessa-schema/models/widget-configs/buttons-navigation";
export { default as CampaignsGallery } from "korvessa-schema/models/widget-configs/campaigns-gallery";
export { default as Contact } from "korvessa-schema/models/widget-configs/contact";
export { default as CtaBar } from "korvessa-schema/models/widget-configs/cta-bar";
export { default as CustomHtml } from "korvessa-schema/models/widget-configs/custom-html";
export { default as DesktopHeader } from "korvessa-schema/models/widget-configs/desktop-header";
export { DocumentsGallerySchema as DocumentsGallery } from "korvessa-schema/models/widget-configs/documents-gallery";
export { default as EmbedVideo } from "korvessa-schema/models/widget-configs/embed-video";
export { default as EventPicker } from "korvessa-schema/models/widget-configs/event-picker";
export { default as Feature } from "korvessa-schema/models/widget-configs/feature";
export { default as FullMap } from "korvessa-schema/models/widget-configs/full-map";
export { default as GenericList } from "korvessa-schema/models/widget-configs/generic-list";
export { default as Group, default as Tabs } from "korvessa-schema/models/widget-configs/group";
export { default as GroupColumns } from "korvessa-schema/models/widget-configs/group/columns";
export { default as Hero } from "korvessa-schema/models/widget-configs/hero";
export { default as HtmlColumns } from "korvessa-schema/models/widget-configs/html-columns";
export { default as Icon } from "korvessa-schema/models/widget-configs/icon";
export { default as Image } from "korvessa-schema/models/widget-configs/image";
export { default as JoinTradeShowButton } from "korvessa-schema/models/widget-configs/join-trade-show-button";
export {
  default as GroupAgenda,
  default as GroupContent,
  default as GroupFooter,
  default as GroupHeader,
  default as GroupStickyFooter,
} from "korvessa-schema/models/widget-configs/layout/layout-columns";
export {
  default as ContentOnlyLayout,
  default as ListLayout,
  default as PageLayout,
  default as PageLayoutDoubleFooter,
  default as PageLayoutStickyFooter,
} from "korvessa-schema/models/widget-configs/layout/layout-type";
export { default as Layouts } from "korvessa-schema/models/widget-configs/layout/layouts";
export { default as Links } from "korvessa-schema/models/widget-configs/links";
export { default as MeetingDetails } from "korvessa-schema/models/widget-configs/meeting-details";
export { default as MeetingsGallery } from "korvessa-schema/models/widget-configs/meetings-gallery";
export { default as MeetingsList } from "korvessa-schema/models/widget-configs/meetings-list";
export { default as MessagesList } from "korvessa-schema/models/widget-configs/messages-list";
export {
  default as ButtonBarNav,
  default as MobileHeader,
  default as Navigation,
} from "korvessa-schema/models/widget-configs/navigation";
export { default as OrganizationDetail } from "korvessa-schema/models/widget-configs/organization-detail";
export { default as OrganizationsGallery } from "korvessa-schema/models/widget-configs/organizations-gallery";
export { default as OrganizationsList } from "korvessa-schema/models/widget-configs/organizations-list";
export { default as PageHeader } from "korvessa-schema/models/widget-configs/page-header";
export { default as People } from "korvessa-schema/models/widget-configs/people";
export { default as PeopleGallery } from "korvessa-schema/models/widget-configs/people-gallery";
export { default as Photo } from "korvessa-schema/models/widget-configs/photo";
export { default as Carousel } from "korvessa-schema/models/widget-configs/photo/carousel";
export { default as Flat } from "korvessa-schema/models/widget-configs/photo/flat";
export { default as PreviewMap } from "korvessa-schema/models/widget-configs/preview-map";
export {
  FacebookPageSchema as FacebookPage,
  FacebookPostSchema as FacebookPost,
  InstagramPostSchema as InstagramPost,
  TwitterTimelineSchema as TwitterTimeline,
} from "korvessa-schema/models/widget-configs/social-embeds";
export {
  default as Table,
  default as Text,
  default as TextHeading,
} from "korvessa-schema/models/widget-configs/text";
export { default as UpcomingMeetings } from "korvessa-schema/models/widget-configs/upcoming-meetings";
export { default as WallIo } from "korvessa-schema/models/widget-configs/wall-io";

/** These have no settings of their own. */
export {
  default as AboutApp,
  default as AttendeesList,
  default as AttributesGroup,
  default as CampaignDetails,
  default as FilesList,
  default as GameActivities,
  default as GameInstructions,
  default as GameLeaderboard,
  default as Logo,
  default as MeetingSettings,
  default as MyQrCode,
  default as NewPrvMeeting,
  default as Notifications,
  default as OrganizationHeaderBanner,
  default as OrganizationSettings,
  default as PersonEdit,
  default as Prompt,
  default as RecoverPassword,
  default as Registration,
  default as Scanner,
  default as ScoreActivities,
  default as Separator,
  default as SignIn,
  default as Survey,
  default as SurveyResults,
  default as SystemCheck,
  default as ZemloWebinar,
} from "korvessa-schema/models/widget-config";
