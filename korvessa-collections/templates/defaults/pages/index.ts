/** The pages with which a community begins. */
import * as events from "korvessa-collections/templates/defaults/pages/events";
import { Gamification } from "korvessa-collections/templates/defaults/pages/game";
import { EventAppHome } from "korvessa-collections/templates/defaults/pages/home";
import * as meetings from "korvessa-collections/templates/defaults/pages/meetings";
import * as messages from "korvessa-collections/templates/defaults/pages/messages";
import * as organizations from "korvessa-collections/templates/defaults/pages/organizations";
import * as people from "korvessa-collections/templates/defaults/pages/people";
import * as signIn from "korvessa-collections/templates/defaults/pages/sign-in";
import * as tools from "korvessa-collections/templates/defaults/pages/tools";
import { type PresetPageType, PRESET_PAGES_TYPES } from "korvessa-utilities/constants/preset-pages";
import { type SystemPageType, TYPES } from "korvessa-utilities/constants/system-pages";
import type { Factory } from "korvessa-vendor/factory";

/** The template of each system page. Those that are missing have no widgets to show. */
export const SYSTEM_PAGE_TEMPLATES: Readonly<Partial<Record<SystemPageType, Factory>>> = {
  ABOUT_APP: tools.AboutApp,
  ACCOUNT_SETTINGS: people.AccountSettings,
  ATTENDEES: people.Attendees,
  ATTENDEE_DETAILS: people.AttendeeDetails,
  CAMPAIGN_DETAILS: tools.CampaignDetails,
  EVENTS: events.createEventsPage(TYPES.EVENTS, "Events"),
  GAMIFICATION: Gamification,
  LOGIN: signIn.Login,
  LOGOUT: signIn.Logout,
  MAPS: tools.Maps,
  MEETINGS: meetings.Meetings,
  MEETINGS_PRIVATE: meetings.PrivateMeeting,
  MEETINGS_PRIVATE_DETAILS: meetings.PrivateMeetingDetails,
  MEETINGS_VIRTUAL_PRIVATE_DETAILS: meetings.VirtualPrivateMeetingDetailsPage,
  MEETING_DETAILS: meetings.MeetingDetails,
  MEETING_SETTINGS: meetings.MeetingsSettingsPage,
  MEETING_VIRTUAL_DETAILS: meetings.MeetingVirtualDetails,
  MESSAGES_PRIVATE: messages.MessagesPrivate,
  MESSAGES_PUBLIC: messages.MessagesPublic,
  MY_AGENDA: meetings.MyAgenda,
  MY_QR_CODE: tools.MyQrCodePage,
  NOTIFICATIONS: tools.Notifications,
  ORGANIZATIONS: organizations.Organizations,
  ORGANIZATION_DETAILS: organizations.OrganizationDetails,
  ORGANIZATION_LEADS: organizations.OrganizationLeadsPage,
  ORGANIZATION_SETTINGS: organizations.OrganizationSettingsPage,
  PRIVATE_LOGIN_CODE: tools.PrivateLoginCodePage,
  RECOVER_PASSWORD: signIn.RecoverPassword,
  REGISTRATION: signIn.Registration,
  SCANNER: tools.ScannerPage,
  SIGN_UP: signIn.SignUp,
  SURVEY_INSTANCE_RESULTS: tools.SurveyInstanceResults,
  SYSTEM_CHECK: tools.SystemCheck,
  UPCOMING_EVENTS: events.UpcomingEventsPage,
  WANT_TO_MEET: people.WantToMeet,
};

/**
 * Each call gives a new object, so a caller that changes it does not affect the next one, but the
 * factories in it are shared. The record is partial, so a lookup by type can give undefined and
 * has to be checked. The home page needs a scope with the id of a stored community when it is
 * built, because its widgets are chosen from that community's kind and features, and it throws
 * without one. The Speakers link of the event menu names the same type as the entry here, so the
 * two belong together.
 */
export const getPresetPagesList = (): Partial<Record<PresetPageType, Factory>> => ({
  [PRESET_PAGES_TYPES.HOME_EVENT_APP]: EventAppHome,
  [PRESET_PAGES_TYPES.SPEAKERS]: people.Speakers,
  [PRESET_PAGES_TYPES.EXHIBITORS]: organizations.Exhibitors,
});
