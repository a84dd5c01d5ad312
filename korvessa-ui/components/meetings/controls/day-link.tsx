/*
 * Draws one day as a tab button and reports a click to up to two callbacks with the same target.
 * When the tab becomes active, an effect scrolls the surrounding row sideways so that the tab sits
 * in its middle.
 */
import { FormattedMeetingDay } from "korvessa-ui/components/shared/formatted-meeting-day";
import type { SkipTo } from "korvessa-ui/components/shared/quick-skipper/letters/letter";
import type { Moment } from "korvessa-utilities/common/dates";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  active: boolean;
  startsAt: Moment;
  index: number;
  onQuickSkip?: ((target: SkipTo<Date>) => void) | undefined;
  onDayChange?: ((target: SkipTo<Date>) => void) | undefined;
}>;

/** The tab of a day. The active one is kept in sight where there are more than fit. */
export function DayLink({ active, startsAt, index, onQuickSkip, onDayChange }: Props) {
  const tab = useRef<HTMLLIElement>(null);
  useEffect(() => {
    const { current } = tab;
    const row = current?.parentElement;
    if (!active || !current || !row) return;
    // With a tab at 500, 100 wide, in a row at 20 that is 300 wide, the middle is 500 + 50 - 20 =
    // 530 and the row scrolls to 530 - 150 = 380.
    const middle = current.offsetLeft + current.offsetWidth / 2 - row.offsetLeft;
    row.scrollTo({ left: middle - row.clientWidth / 2 });
  }, [active]);
  const choose = (event: MouseEvent): void => {
    event.preventDefault();
    // The index goes along unchanged, so it must be the place in the caller's list of days.
    const target = { value: startsAt.toDate(), index };
    onQuickSkip?.(target);
    onDayChange?.(target);
  };
  return (
    <li ref={tab}>
      <button type="button" className={clsx(active && "m-active")} aria-pressed={active} onClick={choose}>
        <FormattedMeetingDay date={startsAt} separator=" " />
      </button>
    </li>
  );
}
