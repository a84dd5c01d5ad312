/*
 * Draws a day view with one event that can be dragged.
 */
import moment from "korvessa-vendor/moment-timezone";
import { Calendar, TimeGrid, momentLocalizer, withDragAndDrop } from "korvessa-vendor/react-big-calendar";

const localizer = momentLocalizer(moment);
/**
 * Wrapped once, outside the component; wrapping in each render would make a new type and mount the
 * calendar anew.
 */
const Movable = withDragAndDrop(Calendar);
/**
 * Months count from 0, so 2 is March.
 */
const day = new Date(2026, 2, 4);
const events = [{ title: "Keynote", start: new Date(2026, 2, 4, 9), end: new Date(2026, 2, 4, 10) }];

export default function Agenda() {
  return (
    <div style={{ height: 400 }} data-grid={typeof TimeGrid}>
      <Movable localizer={localizer} defaultView="day" defaultDate={day} events={events} />
    </div>
  );
}
