import type { Duration } from "korvessa-utilities/common/dates";

type Props = Readonly<{ timeUntilStart?: Duration | null | undefined }>;

/** Counts down to the start. */
export function Timer({ timeUntilStart }: Props) {
  if (!timeUntilStart) return null;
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

export default Timer;
