import { TimePicker as Picker } from "korvessa-ui/components/meetings/private-meetings/time-picker";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { onlyProps } from "korvessa-ui/containers/helpers/kept-props";
import { meetingsByHasMembership } from "korvessa-ui/containers/helpers/meetings/by-has-membership";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Step = -1 | 1;

type Days = Readonly<{
  changeDay: (step: Step) => void;
  /** Whether there is a day to go to. */
  hasMore: (step: Step) => boolean;
}>;

const withSteps = adds("withSteps", ({ changeDay, hasMore }: Days) => ({
  hasMoreBackward: hasMore(-1),
  hasMoreForward: hasMore(1),
  onGoBackward: () => changeDay(-1),
  onGoForward: () => changeDay(1),
}));

/** Lets somebody go through the days of free times. The meetings that decide what is free are kept up to date. */
export const timePickerData = compose(
  currentPersonAware(),
  meetingsByHasMembership({ excludeDeclined: true }),
  withSteps,
  onlyProps(
    "calendar",
    "calendarDayInTimeZone",
    "hasMoreBackward",
    "hasMoreForward",
    "onChange",
    "onGoBackward",
    "onGoForward",
    "styleName",
    "timeSlot",
    "timeSlotHighlightedId",
    "setTimeSlotHighlightedId",
    "timeSlots",
    "community",
  ),
);

export const TimePicker = timePickerData(Picker);
