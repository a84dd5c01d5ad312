/*
 * Turns what the calendar tells its toolbar into one set of props, and gives it to the desktop
 * layout, the mobile one or both, as the device flags say. The single `onNavigate` becomes three
 * handlers without arguments, so the layouts need not know the directions.
 */
import { DesktopCalendarToolbar } from "korvessa-ui/components/shared/calendar/toolbar-desktop";
import { MobileCalendarToolbar } from "korvessa-ui/components/shared/calendar/toolbar-mobile";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { compose } from "korvessa-ui/util/compose/composer";
import { CALENDAR_NAVIGATE } from "korvessa-utilities/constants/agenda";
import type { AgendaViewType, CalendarViewType } from "korvessa-utilities/constants/agenda";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import type { ReactNode } from "korvessa-vendor/react";

type Direction = (typeof CALENDAR_NAVIGATE)[keyof typeof CALENDAR_NAVIGATE];

/** What the calendar and the agenda around it tell the toolbar. */
export type ToolbarProps = Readonly<{
  label: ReactNode;
  localizer: Readonly<{ messages: Readonly<Record<"today" | "previous" | "next", ReactNode>> }>;
  view: CalendarViewType;
  views: readonly CalendarViewType[];
  date: Date;
  onView: (view: CalendarViewType) => void;
  /** How the agenda is shown at all, and the way to show it otherwise. */
  agendaView?: AgendaViewType | undefined;
  /**
   * May be missing where no agenda stands around the calendar; both layouts then ignore the click.
   */
  setAgendaView?: ((view: AgendaViewType) => void) | undefined;
  /**
   * Left undefined it counts as true, by the defaults in both layouts.
   */
  hasViewSwitch?: boolean | undefined;
}>;

export type LayoutProps = ToolbarProps &
  Readonly<Record<"goToToday" | "goToPrevious" | "goToNext", () => void>>;

type Props = ToolbarProps &
  Readonly<{ onNavigate: (direction: Direction) => void; isDesktop: boolean; isMobile: boolean }>;

/** Stands above the calendar. */
export const CalendarToolbar = compose(
  withElementQueries(),
  withDeviceData({ name: "CalendarToolbar" }),
)(function CalendarToolbar({ onNavigate, label, isDesktop, isMobile, ...props }: Props) {
  // With `isAdmin` nothing is drawn, whatever the device.
  if (isAdmin) return null;
  // The returned handler takes no argument, so the click event is not passed on to `onNavigate`.
  const go = (direction: Direction) => (): void => onNavigate(direction);
  // The device flags and `onNavigate` were taken out of `props` above, so they do not reach the
  // layouts.
  const layout = {
    ...props,
    label: <span className="rbc-toolbar-label">{label}</span>,
    goToToday: go(CALENDAR_NAVIGATE.TODAY),
    goToPrevious: go(CALENDAR_NAVIGATE.PREVIOUS),
    goToNext: go(CALENDAR_NAVIGATE.NEXT),
  };
  return (
    <>
      {isDesktop && <DesktopCalendarToolbar {...layout} />}
      {isMobile && <MobileCalendarToolbar {...layout} />}
    </>
  );
});
