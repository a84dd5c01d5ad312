export {
  default,
  NotificationsWidget,
} from "korvessa-ui/components/widgets/notifications/notifications-widget";
