import "react-big-calendar/lib/css/react-big-calendar.css";

// The view and the add-on exist in the library's file-by-file build only, so all of it comes from there.
export { Calendar, Navigate, Views, momentLocalizer } from "react-big-calendar/lib/index.js";
export { default as TimeGrid } from "react-big-calendar/lib/TimeGrid.js";
export { default as withDragAndDrop } from "react-big-calendar/lib/addons/dragAndDrop/index.js";
export type {
  CalendarProps,
  Components,
  EventProps,
  Messages,
  NavigateAction,
  View,
} from "react-big-calendar";
