/** The widgets of default pages, by their type. They have what every widget of their type begins with. */
import * as defaults from "korvessa-collections/obj-factories/widget-configs/defaults";
import { sampleOf } from "korvessa-collections/obj-factories/widget-configs/samples/widget-configs";

export { MessagesList } from "korvessa-collections/obj-factories/widget-configs/samples/messages-list";
export { WidgetConfig } from "korvessa-collections/obj-factories/widget-configs/samples/widget-configs";

/**
 * The sample is defined from the default factory, so what the default sets does not have to be
 * repeated here. The exported name differs from that of the default, which ends in `Defaults`.
 */
export const AboutAppFactory = sampleOf(defaults.AboutAppDefaults);
export const AttendeesList = sampleOf(defaults.AttendeesList);
export const Attribute = sampleOf(defaults.Attribute);
/**
 * Drops the ending `Defaults`, where `AboutAppFactory` and `EventPickerFactory` put `Factory` in
 * its place.
 */
export const AttributesGroup = sampleOf(defaults.AttributesGroupDefaults);
/**
 * Its default is one of the menus, so the caller has to pass the `siteId` whose links it shows.
 */
export const ButtonsNavigation = sampleOf(defaults.ButtonsNavigation);
export const EventPickerFactory = sampleOf(defaults.EventPickerDefaults);
export const FilesList = sampleOf(defaults.FilesList);
export const GameActivities = sampleOf(defaults.GameActivities);
export const GameInstructions = sampleOf(defaults.GameInstructions);
export const GameLeaderboard = sampleOf(defaults.GameLeaderboard);
/**
 * Its default reaches the index of defaults through `export * from "./plain"`, as do the others in
 * this list apart from `ButtonsNavigation` and `MeetingsList`.
 */
export const MeetingsGallery = sampleOf(defaults.MeetingsGallery);
/**
 * Begins with `showSwitch` set to true, which its default brings along.
 */
export const MeetingsList = sampleOf(defaults.MeetingsList);
export const NewPrvMeeting = sampleOf(defaults.NewPrvMeeting);
export const Notifications = sampleOf(defaults.Notifications);
export const OrganizationDetail = sampleOf(defaults.OrganizationDetail);
export const OrganizationHeaderBanner = sampleOf(defaults.OrganizationHeaderBanner);
export const OrganizationsList = sampleOf(defaults.OrganizationsList);
export const PageHeader = sampleOf(defaults.PageHeader);
export const People = sampleOf(defaults.People);
export const PersonEdit = sampleOf(defaults.PersonEdit);
export const PreviewMap = sampleOf(defaults.PreviewMap);
export const Registration = sampleOf(defaults.Registration);
export const ScoreActivities = sampleOf(defaults.ScoreActivities);
export const SignIn = sampleOf(defaults.SignIn);
export const SystemCheck = sampleOf(defaults.SystemCheck);
export const UpcomingMeetings = sampleOf(defaults.UpcomingMeetings);
