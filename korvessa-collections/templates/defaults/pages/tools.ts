/*
 * Defines the pages that each hold a single tool or message, such as the map, the scanner or the
 * poll results. Each wraps one widget with contentOf and passes it to a system page helper;
 * withoutFooter and further attributes are laid on top of the result. Only the pages made with
 * routedSystemPage take the route from the constants of their type.
 */
import {
  FullMap,
  MyQrCodeFactory,
  ScannerFactory,
  SurveyResultsFactory,
} from "korvessa-collections/obj-factories/widget-configs/defaults/plain";
import {
  AboutAppFactory,
  Notifications as NotificationsWidget,
  SystemCheck as SystemCheckWidget,
} from "korvessa-collections/obj-factories/widget-configs/samples";
import { ofType } from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import { contentOf } from "korvessa-collections/templates/defaults/pages/content";
import { inAllThemes } from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import {
  routedSystemPage,
  systemPage,
  withoutFooter,
} from "korvessa-collections/templates/defaults/pages/page-template";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import WIDGETS from "korvessa-utilities/constants/widgets";

/**
 * Shared by MyQrCodePage and PrivateLoginCodePage, which differ in type, name and roles but not in
 * what they show.
 */
const code = contentOf(MyQrCodeFactory);

export const AboutApp = systemPage(TYPES.ABOUT_APP, "About App", contentOf(AboutAppFactory));
/**
 * Leaves the layout as it is and only lists the footer group among the widget types to skip,
 * unlike SurveyInstanceResults below, which asks for another layout.
 */
export const Maps = withoutFooter(systemPage(TYPES.MAPS, "Maps", inAllThemes(contentOf(FullMap))));
export const MyQrCodePage = systemPage(TYPES.MY_QR_CODE, "My QR Code", code);
export const Notifications = systemPage(TYPES.NOTIFICATIONS, "Notifications", contentOf(NotificationsWidget));
export const PrivateLoginCodePage = systemPage(TYPES.PRIVATE_LOGIN_CODE, "Private Login Code", code);
export const ScannerPage = systemPage(TYPES.SCANNER, "Scanner", contentOf(ScannerFactory));
export const SystemCheck = systemPage(TYPES.SYSTEM_CHECK, "System check", contentOf(SystemCheckWidget));

/** Where people read a mail that their own program doesn't show well. */
export const CampaignDetails = withoutFooter(
  routedSystemPage(TYPES.CAMPAIGN_DETAILS, "Message", contentOf(ofType(WIDGETS.CAMPAIGN_DETAILS))),
);

/** Shown on the screen of a hall, where nothing but the results is wanted. */
export const SurveyInstanceResults = routedSystemPage(
  TYPES.SURVEY_INSTANCE_RESULTS,
  "Poll Results",
  contentOf(SurveyResultsFactory),
)
  .attr("layoutType", WIDGETS.CONTENT_ONLY_LAYOUT)
  .attr("isHideAdminNav", true);
