/*
 * Renders one hour as a list item whose link shows the time without the date, and on a click hands
 * the hour, turned into a plain Date, together with its index to the callback, if there is one.
 */
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import type { SkipTo } from "korvessa-ui/components/shared/quick-skipper/letters/letter";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import type { Moment } from "korvessa-utilities/common/dates";
import { SHORT_TIME } from "korvessa-utilities/common/date-time/time-format";

type Props = Readonly<{ startsAt: Moment; index: number; onQuickSkip?: (target: SkipTo<Date>) => void }>;

/** Leads to an hour of the day. */
export function Hour({ startsAt, index, onQuickSkip }: Props) {
  const format = useDateTimeFormatter({ customTimeFormat: SHORT_TIME });
  return (
    <li>
      <a {...BUTTON_ROLE} onClick={() => onQuickSkip?.({ value: startsAt.toDate(), index })}>
        {format(startsAt, { showDate: false, showTime: true })}
      </a>
    </li>
  );
}
