import { LAYOUT_KIND, WIDGET_COLUMNS_KIND, default as WIDGETS } from "./widgets";
import { valuesOf } from "./table";

/** Groups keep the names that their makers give them; photo kinds are no widgets of their own. */
const NAMELESS: readonly string[] = [
  ...LAYOUT_KIND,
  ...WIDGET_COLUMNS_KIND,
  WIDGETS.LAYOUTS,
  WIDGETS.GROUP,
  WIDGETS.PHOTO_FLAT,
  WIDGETS.PHOTO_CAROUSEL,
];

const OWN_NAMES: Readonly<Record<string, string>> = {
  [WIDGETS.ABOUT_APP]: "About the App",
  [WIDGETS.ATTRIBUTES_GROUP]: "Attributes",
  [WIDGETS.BUTTON_BAR_NAV]: "Button Bar Navigation",
  [WIDGETS.CTA_BAR]: "Call to Action Bar",
  [WIDGETS.CUSTOM_HTML]: "Custom HTML",
  [WIDGETS.EMBED_VIDEO]: "Embedded Video",
  [WIDGETS.FILES_LIST]: "Files",
  [WIDGETS.GENERIC_LIST]: "List",
  [WIDGETS.HTML_COLUMNS]: "Text Columns",
  [WIDGETS.MEETINGS_LIST]: "Agenda",
  [WIDGETS.MESSAGES_LIST]: "Discussions",
  [WIDGETS.MY_QR_CODE]: "My QR Code",
  [WIDGETS.NEW_PRV_MEETING]: "New Private Meeting",
  [WIDGETS.ORGANIZATION_DETAIL]: "Organization Details",
  [WIDGETS.ORGANIZATIONS_LIST]: "Organizations",
  [WIDGETS.PERSON_EDIT]: "Edit My Profile",
  [WIDGETS.TEXT_HEADING]: "Heading",
  [WIDGETS.WALL_IO]: "Social Wall",
  [WIDGETS.ZEMLO_WEBINAR]: "Webinar",
};

const words = (type: string): string => type.replace(/(?<=[a-z])(?=[A-Z])/g, " ");

/** What a widget is called until somebody names it, by widget type: the words of the type, or a plainer name. */
export const WidgetFriendlyNames: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(
    valuesOf(WIDGETS)
      .filter((type) => !NAMELESS.includes(type))
      .map((type) => [type, OWN_NAMES[type] ?? words(type)]),
  ),
);
