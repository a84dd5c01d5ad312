import "react-big-calendar/lib/css/react-big-calendar.css";
import { defaultOf } from "korvessa-vendor/default-of";
// The view and the add-on exist in the library's file-by-file build only, so all of it comes from there.
import timeGrid from "react-big-calendar/lib/TimeGrid.js";
import dragAndDrop from "react-big-calendar/lib/addons/dragAndDrop/index.js";

export { Calendar, Navigate, Views, momentLocalizer } from "react-big-calendar/lib/index.js";
export type {
  CalendarProps,
  Components,
  EventProps,
  Messages,
  NavigateAction,
  View,
} from "react-big-calendar";

export const TimeGrid = defaultOf(timeGrid);
export const withDragAndDrop = defaultOf(dragAndDrop);
