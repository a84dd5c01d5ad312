export {
  MeetingDetailsWidget,
  NoSessionWidget,
} from "korvessa-ui/components/widgets/meeting-details/meeting-details";
