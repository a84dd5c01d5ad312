import { currentTime } from "korvessa-platform/reactivity/now";
import { useInterval } from "korvessa-ui/hooks/use-interval";
import { useFullDateFormatter } from "korvessa-ui/i18n/use-full-date-formatter";
import moment from "korvessa-utilities/common/dates";
import type { MomentInput } from "korvessa-utilities/common/dates";
import { useState } from "korvessa-vendor/react";

const MINUTE = 60_000;

/** "5 minutes ago", followed as time goes by. That it does is no news for those who hear what comes. */
export function RelativeTime({
  date,
  className = "message_time",
}: Readonly<{ date: MomentInput; className?: string }>) {
  const format = useFullDateFormatter();
  const [now, setNow] = useState(() => currentTime());
  useInterval(() => setNow(currentTime()), MINUTE);
  const sent = moment(date);
  // The server's clock may be ahead of this one.
  return (
    <time className={className} dateTime={sent.toISOString()} title={format(date)} aria-live="off">
      {sent.from(Math.max(now, sent.valueOf()))}
    </time>
  );
}
