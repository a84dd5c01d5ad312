/*
 * Defines the pages for the agenda, for meetings and for their settings. Both agendas share one
 * content, and the four details pages share another through a small helper, so a change to either
 * shows on all pages that use it. Pages differ in whether they are routed and whether they keep
 * their footer.
 */
import { MeetingSettingsFactory } from "korvessa-collections/obj-factories/widget-configs/defaults/plain";
import {
  MeetingsList,
  NewPrvMeeting,
  PageHeader,
} from "korvessa-collections/obj-factories/widget-configs/samples";
import { contentOf } from "korvessa-collections/templates/defaults/pages/content";
import { inAllThemes } from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import {
  routedSystemPage,
  systemPage,
  withoutFooter,
} from "korvessa-collections/templates/defaults/pages/page-template";
import { MeetingDetailVirtual } from "korvessa-collections/templates/defaults/pages/shared/meeting-virtual";
import { defineFactory } from "korvessa-utilities/common/factories";
import { type SystemPageType, TYPES } from "korvessa-utilities/constants/system-pages";
import type { Factory } from "korvessa-vendor/factory";

/**
 * One content for two pages: only the type and the name tell Meetings and My Agenda apart here.
 */
const agenda = contentOf(defineFactory(MeetingsList).attr("showSwitch", true));

export const Meetings = withoutFooter(systemPage(TYPES.MEETINGS, "Agenda", agenda));
export const MyAgenda = withoutFooter(systemPage(TYPES.MY_AGENDA, "My Agenda", agenda));

export const MeetingsSettingsPage = systemPage(
  TYPES.MEETING_SETTINGS,
  "Edit my meeting",
  contentOf(PageHeader, MeetingSettingsFactory),
);

/**
 * Unlike the agendas and the details pages, this one is not wrapped in withoutFooter, and neither
 * are the settings above.
 */
export const PrivateMeeting = routedSystemPage(
  TYPES.MEETINGS_PRIVATE,
  "Private Meetings",
  contentOf(NewPrvMeeting),
);

/**
 * The same widgets serve ordinary, virtual and private meetings in all themes; the page type is
 * the only other thing that varies.
 */
const detailsPage = (type: SystemPageType, name: string): Factory =>
  withoutFooter(routedSystemPage(type, name, inAllThemes(MeetingDetailVirtual)));

export const MeetingDetails = detailsPage(TYPES.MEETING_DETAILS, "Meeting Details");
export const MeetingVirtualDetails = detailsPage(TYPES.MEETING_VIRTUAL_DETAILS, "Virtual Meeting Details");
export const PrivateMeetingDetails = detailsPage(TYPES.MEETINGS_PRIVATE_DETAILS, "Private Meeting Details");
export const VirtualPrivateMeetingDetailsPage = detailsPage(
  TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS,
  "Virtual Private Meeting Details",
);
