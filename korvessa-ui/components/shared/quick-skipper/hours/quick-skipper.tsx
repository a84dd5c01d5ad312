/*
 * Draws a column of hour links beside an agenda, counted from the hour in which startsAt lies, and
 * on a click has the agenda scrolled to that hour.
 */
import { Hour } from "korvessa-ui/components/shared/quick-skipper/hours/hour";
import type { SkipTo } from "korvessa-ui/components/shared/quick-skipper/letters/letter";
import { toggleEnabled } from "korvessa-ui/components/shared/quick-skipper/toggle-enabled";
import type { Moment } from "korvessa-utilities/common/dates";
import { range } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";

type Props = Readonly<{
  startsAt: Moment;
  onQuickSkip?: ((target: SkipTo<Date>) => void) | undefined;
  PaginableManager: Readonly<{ scrollToHour: (target: Readonly<{ date: string }>) => void }>;
  visible?: boolean;
}>;

/**
 * Counted from the start, not from midnight: a day that starts at 08:30 gets links from 08:00 to
 * 21:00.
 */
const HOURS = 14;

/** The hours of a day at the side of its agenda. */
const QuickSkipper = memo(({ startsAt, onQuickSkip, PaginableManager }: Props) => {
  // The owner hears of the target before the scrolling begins.
  const skip = (target: SkipTo<Date>): void => {
    onQuickSkip?.(target);
    PaginableManager.scrollToHour({ date: target.value.toISOString() });
  };
  // Each link works on a clone, because minutes and add change the moment they are called on and
  // would shift the prop itself.
  return (
    <ul className="jumper m-wide" aria-label="Hours">
      {range(HOURS).map((index) => (
        <Hour
          key={index}
          startsAt={startsAt.clone().minutes(0).add(index, "hours")}
          index={index}
          onQuickSkip={skip}
        />
      ))}
    </ul>
  );
});

export default toggleEnabled()(QuickSkipper);
