/*
 * Shows credits as a table of amount, reason and date. The rows stand in the order of the data
 * given: a click on a head merges that column into the current sort and reports the result, and
 * the caller has to bring the data in the new order. The reason is the credit's note or, failing
 * that, the name of its meeting. Those names come through a subscription of the table's own, so
 * such a cell stays blank until its meeting has arrived.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import {
  Table,
  TableBody,
  TableHeader,
  TableHeaderColumn,
  TableRow,
  TableRowColumn,
} from "korvessa-ui/components/shared/tables";
import { mergeSorts } from "korvessa-ui/components/shared/tables/sortable/sortable";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Credit = RecordIn<"ceu-credits">;

type Props = Readonly<{
  data: readonly Credit[];
  keepData?: boolean;
  multiSelectable?: boolean;
  sortBy?: readonly Sort[] | undefined;
  onSort?: TableHandlers["onSort"] | undefined;
  destroyRows?: readonly unknown[] | undefined;
  onDestroyRows?: TableHandlers["onDestroyRows"] | undefined;
}>;

/**
 * The heads, in the order of the cells below. A field is both the column's id and what a click
 * sorts by, so a new column also needs a cell at the same place in the row.
 */
const COLUMNS = [
  { field: "credits", label: "Credits" },
  { field: "note", label: "Earned for" },
  { field: "createdAt", label: "On" },
] as const;

/** The names of the sessions in which the credits were earned, by the sessions' ids. */
function useMeetingNames(credits: readonly Credit[]): ReadonlyMap<string, string | undefined> {
  // Credits without a meeting add nothing, and several for one meeting give one id. Credits for
  // m2, m1 and m2 become "m1,m2" in the dependency below, which therefore stays the same when the
  // rows merely change their order.
  const ids = [...new Set(credits.flatMap(({ meetingId }) => meetingId ?? []))].toSorted();
  return useTracker(() => {
    // Without ids there is nothing to ask for, and the query below then matches no meeting.
    if (ids.length > 0) subscribe("meetings/meetings#byIds", { ids });
    const found = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ _id: { $in: ids } });
    return new Map(found.map(({ _id, name }) => [_id, name]));
  }, [ids.join()]);
}

/** What somebody has earned for continuing education, session by session. */
export function CeuCreditList({ data, sortBy = [], onSort }: Props) {
  const formatDate = useDateTimeFormatter();
  const names = useMeetingNames(data);
  // An empty note counts as none and gives way to the meeting's name. A credit without a date
  // leaves its last cell empty.
  return (
    <Table tagName="table" className="data-table">
      <TableHeader tagName="thead">
        <TableRow tagName="tr">
          {COLUMNS.map(({ field, label }) => (
            <TableHeaderColumn
              key={field}
              tagName="th"
              columnId={field}
              sortBy={sortBy}
              onClick={() => onSort?.(mergeSorts([{ field }], sortBy))}
            >
              {`${label}\u00A0`}
            </TableHeaderColumn>
          ))}
        </TableRow>
      </TableHeader>
      <TableBody tagName="tbody">
        {data.map(({ _id, credits, note, meetingId, createdAt }) => (
          <TableRow key={_id} tagName="tr" rowId={_id} selectable={false}>
            <TableRowColumn tagName="td">{credits}</TableRowColumn>
            <TableRowColumn tagName="td">{note || names.get(meetingId ?? "")}</TableRowColumn>
            <TableRowColumn tagName="td">
              {createdAt && formatDate(createdAt, { showDate: true })}
            </TableRowColumn>
          </TableRow>
        ))}
      </TableBody>
    </Table>
  );
}
