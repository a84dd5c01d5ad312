/*
 * Shows the time left until a meeting starts and redraws it each second. Countdown asks the
 * meeting anew on each draw and hands the duration to Timer, which splits it into boxes.
 */
import { useInterval } from "korvessa-ui/hooks/use-interval";
import type { Duration } from "korvessa-utilities/common/dates";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{ timeUntilStart?: Duration | null | undefined }>;

/** Counts down to the start. */
export function Timer({ timeUntilStart }: Props) {
  if (!timeUntilStart) return null;
  // Only the days are a total; the others are what remains below them: 49 hours and 5 minutes give
  // 2, 1, 5 and 0.
  const boxes = [
    ["DAYS", Math.floor(timeUntilStart.asDays())],
    ["HRS", timeUntilStart.hours()],
    ["MIN", timeUntilStart.minutes()],
    ["SEC", timeUntilStart.seconds()],
  ] as const;
  return (
    <div className="content-wrapper left-col">
      <div className="timer-wrapper" role="timer">
        {boxes.map(([label, number]) => (
          <div key={label} className="timer-box">
            <div className="number-content">{number}</div>
            <div className="number-label">{label}</div>
          </div>
        ))}
      </div>
    </div>
  );
}

type Awaited = Readonly<{ getDurationUntilStart: () => Duration }>;

/** The time that is left until a meeting starts. */
export function Countdown({ meeting }: Readonly<{ meeting: Awaited }>) {
  const [, setRound] = useState(0);
  // The number itself is never read, it only forces a redraw. As the time left is not counted down
  // here, a late tick adds no error.
  useInterval(() => setRound((round) => round + 1), 1000);
  const left = meeting.getDurationUntilStart();
  // From the start on nothing is handed over, so no negative numbers appear.
  return <Timer timeUntilStart={left.asMilliseconds() > 0 ? left : undefined} />;
}
