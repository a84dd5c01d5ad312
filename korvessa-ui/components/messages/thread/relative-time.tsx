import { useInterval } from "korvessa-ui/hooks/use-interval";
import moment from "korvessa-utilities/common/dates";
import type { MomentInput } from "korvessa-utilities/common/dates";
import { useState } from "korvessa-vendor/react";

const MINUTE = 60_000;

/** "5 minutes ago", followed as time goes by. */
export function RelativeTime({
  date,
  className = "message_time",
}: Readonly<{ date: MomentInput; className?: string }>) {
  const [now, setNow] = useState(() => Date.now());
  useInterval(() => setNow(Date.now()), MINUTE);
  const sent = moment(date);
  // The server's clock may be ahead of this one.
  return (
    <time className={className} dateTime={sent.toISOString()} title={sent.format("LLLL")}>
      {sent.from(Math.max(now, sent.valueOf()))}
    </time>
  );
}
