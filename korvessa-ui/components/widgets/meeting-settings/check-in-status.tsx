/*
 * Draws a meeting's attendance figures as a table, one row for each counter.
 */
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { FormattedNumber } from "korvessa-vendor/react-intl";

/**
 * The second entry of each pair is the row's key, its class and the field read from the meeting,
 * and Props takes its fields from here too. A capacity that is missing or 0 gets no row; the other
 * counters show 0 when they are missing.
 */
const COUNTERS = [
  ["Capacity", "capacity"],
  ["Registered", "membershipsCount"],
  ["Checked-in", "checkInsCount"],
  ["Checked-out", "checkOutsCount"],
  ["Wait listed", "waitListCount"],
] as const;

type Props = Readonly<{ meeting: Readonly<Pick<RecordIn<"meetings">, (typeof COUNTERS)[number][1]>> }>;

/** How many people have registered, come, gone, and wait for a place. */
export const CheckInStatus = ({ meeting }: Props) => (
  <table className="data-table m-unstackable">
    <tbody>
      {COUNTERS.filter(([, field]) => field !== "capacity" || meeting.capacity).map(([label, field]) => (
        <tr key={field}>
          <th scope="row" className={field}>
            {label}
          </th>
          <td>
            <FormattedNumber value={meeting[field] ?? 0} />
          </td>
        </tr>
      ))}
    </tbody>
  </table>
);
