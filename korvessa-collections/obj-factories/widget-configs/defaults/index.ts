/**
 * What a new widget has unless its maker says otherwise: the factory of each type of widget under its `widgetType`,
 * and of each kind of photo widget under its `photoType`. Types that are missing here have no more than any widget.
 * `Header`, `Sidebar`, `Content`, `Footer` and `StickyFooter` are the sections of a page.
 */
export {
  Button,
  ButtonBarNav,
  ButtonsNavigation,
  Contact,
  DesktopHeader,
  FacebookPage,
  FacebookPost,
  Feature,
  Hero,
  Image,
  InstagramPost,
  MeetingsList,
  MobileHeader,
  Navigation,
  Photo,
  Photo as Flat,
  Text,
  TextHeading,
} from "./content";
export { default as Group } from "./group/group";
export {
  Content,
  default as GroupColumns,
  Footer,
  GroupAgenda,
  Header,
  LayoutGroupColumns,
  Sidebar,
  StickyFooter,
} from "./group-columns/group-columns";
export {
  ContentOnlyLayout,
  Layouts,
  ListLayout,
  PageLayout,
  PageLayoutDoubleFooter,
  PageLayoutStickyFooter,
} from "./layouts";
export * from "./plain";
export { default as Tabs } from "./tabs/tabs";
export { default as Blueprint, default as WidgetConfig } from "./widget-config";
