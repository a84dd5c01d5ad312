export { MeetingDetailsWidget } from "korvessa-ui/components/widgets/meeting-details/meeting-details";
