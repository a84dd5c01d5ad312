export { CheckInStatus } from "korvessa-ui/components/widgets/meeting-settings/check-in-status";
export {
  MeetingSettingsFilesList,
  MeetingSettingsVideosList,
} from "korvessa-ui/components/widgets/meeting-settings/files";
export { LiveMeetingInfo } from "korvessa-ui/components/widgets/meeting-settings/live-meeting-info";
export { MeetingSettingsWidget } from "korvessa-ui/components/widgets/meeting-settings/meeting-settings";
