export { default as EventPickerWidget } from "korvessa-ui/components/widgets/event-picker/event-picker";
