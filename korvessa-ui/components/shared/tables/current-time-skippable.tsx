/*
 * Sends an agenda to the present time when it is opened while its event is going on. Whether it
 * goes is settled once, when the component is created, from the agenda view, the days of the
 * calendar and the place kept in the routing. On mounting, the target is handed to onQuickSkip,
 * and nothing is drawn until the properties skipTo and skip show that the list has arrived. The
 * quick-skippable component around it turns a known beforeCount into a call of onSkip.
 */
import { currentTime } from "korvessa-platform/reactivity/now";
import { hasKeptPlace } from "korvessa-ui/components/shared/tables/url-encodable/helpers";
import quickSkippableTable from "korvessa-ui/components/shared/tables/quick-skippable/quick-skippable";
import type { RoutingState } from "korvessa-ui/router/reducer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

/**
 * Both flags only go from false to true: once the list has landed, a later skipTo does not hide it
 * again.
 */
type State = Readonly<{
  hasLanded: boolean;
  wasOnItsWay: boolean;
  /** In which it opened; nothing when its reader has turned to another one. */
  view: string | null | undefined;
}>;

type Moment = Readonly<{ valueOf: () => number }>;
type Day = Readonly<{ startsAt?: Moment | undefined; endsAt?: Moment | undefined }>;

type Target = Readonly<{ value: Date; condition: "gt" | "gte"; field: string }>;

type Props = Readonly<{
  agendaView?: string | null | undefined;
  calendar?: Readonly<{ publicMeetingsDaysInTimeZone?: readonly Day[] | undefined }> | null | undefined;
  routing?: RoutingState | undefined;
  skip?: number | undefined;
  skipTo?: unknown;
  onQuickSkip?: ((target: Target) => void) | undefined;
}>;

type Options<Needed> = Readonly<{
  /** Where such an agenda opens: with the first meeting that has not ended, unless the list says otherwise. */
  getTarget?: (props: Needed, now: Date) => Target;
}>;

/** Whether the list that is drawn has just gone to the present time. Who turns to another view may find it elsewhere. */
type Added = Readonly<{ isAtPresent: boolean }>;

const MINUTE = 60_000;
/**
 * Times are compared by whole minutes: 60,000 ms and 119,999 ms both give 1. A missing moment
 * gives NaN, for which each comparison in isWithin is false, so an event without days or bounds
 * does not count as going on.
 */
const minuteOf = (moment: Moment | undefined): number =>
  Math.floor(Number(moment?.valueOf() ?? NaN) / MINUTE);

/**
 * Only the first start and the last end are looked at, so the days must be in order, and the hours
 * between two days count as within. The last minute still belongs to the event.
 */
const isWithin = (now: Date, { calendar }: Props): boolean => {
  const days = calendar?.publicMeetingsDaysInTimeZone ?? [];
  return minuteOf(now) >= minuteOf(days[0]?.startsAt) && minuteOf(now) <= minuteOf(days.at(-1)?.endsAt);
};

const toUnended = (_props: object, now: Date): Target => ({ value: now, condition: "gte", field: "_endsAt" });

/** Opens the agenda of an event that is going on at the present time. */
export function currentTimeSkippable<Needed extends object = object>(
  options?: Options<Needed>,
): Composer<Added, Props & Needed>;
export function currentTimeSkippable({ getTarget = toUnended }: Options<object> = {}) {
  return (View: ComponentType<Props & Added>): ComponentType<Props> => {
    class CurrentTimeSkippable extends Component<Props, State> {
      static displayName = "CurrentTimeSkippable";

      /**
       * Landing is seen from a change: skipTo goes from nothing to a date and back to nothing, and
       * hasLanded goes false, false, true. A skip above 0 counts at once, but a skip of 0 does
       * not, so there the emptied skipTo has to tell.
       */
      static getDerivedStateFromProps({ skip, skipTo, agendaView }: Props, state: State): State {
        const wasOnItsWay = state.wasOnItsWay || skipTo != null;
        return {
          wasOnItsWay,
          hasLanded: state.hasLanded || (wasOnItsWay && skipTo == null) || Boolean(skip),
          view: agendaView === state.view ? state.view : undefined,
        };
      }

      /**
       * The order of these fields matters: #goes reads #now, and the target sent on mounting uses
       * the same instant that was checked against the calendar.
       */
      readonly #now = new Date(currentTime());
      readonly #goes =
        getAgendaView(this.props.agendaView).currentTimeSkippable &&
        isWithin(this.#now, this.props) &&
        !hasKeptPlace(this.props.routing);
      override state: State = { hasLanded: false, wasOnItsWay: false, view: this.props.agendaView };

      override componentDidMount(): void {
        if (this.#goes) this.props.onQuickSkip?.(getTarget(this.props, this.#now));
      }

      override render() {
        // Drawing nothing does not keep componentDidMount from running, so the request still goes
        // out.
        if (this.#goes && !this.state.hasLanded) return null;
        return <View {...this.props} isAtPresent={this.#goes && this.state.view !== undefined} />;
      }
    }
    // Without blocking, each change of properties gets through to the inner component, which needs
    // them to notice that it has landed.
    return quickSkippableTable({ shouldBlock: false })(CurrentTimeSkippable);
  };
}
