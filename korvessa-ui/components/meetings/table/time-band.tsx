import type { AgendaManager } from "korvessa-ui/components/meetings/agenda-manager";
import { useWaypoint } from "korvessa-ui/components/meetings/table/use-waypoint";
import type { ElementRef } from "korvessa-ui/composers/paginable/element-refs";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { getClassNameForValue } from "korvessa-ui/util/class-names";
import { LONG_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import type { Moment } from "korvessa-utilities/common/dates";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import { clsx } from "korvessa-vendor/clsx";
import { memo, useCallback } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    time?: Moment | undefined;
    endTime?: Moment | undefined;
    id?: string | undefined;
    /** The names under which the list finds the band. */
    name: string;
    fallbackName?: string | undefined;
    PaginableManager: Pick<AgendaManager, "buildTimeHeadingRef">;
    innerRef?: ((element: HTMLElement | null) => void) | undefined;
    agendaView?: string | null | undefined;
    onPositionChange?: Parameters<typeof useWaypoint>[0];
  }>
>;

/** What the day's bar covers while a band comes to the top. */
const COVERED = 50;

/** The time over the meetings that begin then. On paper it says when they end, and the day. */
export const TimeBand = memo(function TimeBand({
  time,
  endTime,
  id,
  name,
  fallbackName,
  PaginableManager,
  innerRef,
  agendaView,
  onPositionChange,
  children,
}: Props) {
  const format = useDateTimeFormatter();
  const waypoint = useWaypoint(onPositionChange, COVERED);
  const attach = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return undefined;
      const ref: ElementRef = { current: element };
      PaginableManager.buildTimeHeadingRef({ name, fallbackName, ref }, { force: true });
      innerRef?.(element);
      return () => {
        // The list remembers the reference, which would keep a band that has gone with all its meetings.
        ref.current = null;
        innerRef?.(null);
      };
    },
    [PaginableManager, name, fallbackName, innerRef],
  );
  const text = time ? format(time, { showTime: true }) : "No time set";
  const isWithinDay = time && endTime?.day() === time.day();
  return (
    <>
      {/* The band itself stays at the top while its meetings pass. */}
      <div ref={waypoint} />
      <h3
        className={clsx("timeband", getClassNameForValue(time, "quick-skipper-heading"))}
        id={id}
        ref={attach}
      >
        {children}
        <span className="timeband_time">{text}</span>
        {getAgendaView(agendaView).isPrintable && (
          <>
            <b className="print-timeband">
              {isWithinDay
                ? `${format(time, { showTime: true, showTimeZone: false })} - ${format(endTime, { showTime: true })}`
                : text}
            </b>
            {time && (
              <b className="print-day">{format(time, { showDate: true, dateFormat: LONG_WEEKDAY })}</b>
            )}
          </>
        )}
      </h3>
    </>
  );
});

export default TimeBand;
