/*
 * Lists the talk-now calls of one community in a table that can be sorted and lengthened. The
 * search hook gets the community, the search, the sort order and a limit kept in state. The calls
 * that come back turn into rows, which look up the two names and work out length and outcome from
 * the call's timestamps. The sort order is not kept here: a click on a heading reports its field
 * through `onSort`, and the new order has to come back as the `sortBy` property.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Loading } from "korvessa-ui/components/shared/loading";
import TableHeaderColumn from "korvessa-ui/components/shared/tables/table-header-column";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { NAME_NOT_SHOWN } from "korvessa-utilities/constants/people";
import { useState } from "korvessa-vendor/react";

/**
 * This is both the first limit and the step by which it grows.
 */
const PAGE = 20;
const MINUTE = 60_000;

/** What became of a call. */
function outcomeOf({ respondedAt, endedAt, cancelledAt, declinedBy = [] }: Call): string {
  // The order of these checks decides between timestamps that are set together. An answered call
  // stays "Answered" or "Talking" even if it also has a cancellation time.
  if (respondedAt) return endedAt ? "Answered" : "Talking";
  if (cancelledAt) return "Hung up";
  // From here on the call was neither answered nor cancelled, so a missing end means that it still
  // rings.
  if (!endedAt) return "Ringing";
  return declinedBy.length > 0 ? "Declined" : "Missed";
}

/**
 * Gives an empty text for a call that nobody answered or that has not ended, so its cell stays
 * blank.
 */
function lengthOf({ respondedAt, endedAt }: Call): string {
  if (!respondedAt || !endedAt) return "";
  // Rounds to the nearest minute: 29 seconds give 0 and read "under a minute", 30 seconds give 1,
  // and 90 seconds give "2 min".
  const minutes = Math.round((Number(endedAt) - Number(respondedAt)) / MINUTE);
  return minutes < 1 ? "under a minute" : `${minutes} min`;
}

function Row({ call }: Readonly<{ call: Call }>) {
  const format = useDateTimeFormatter();
  const { personId, responderId, respondedAt, communityId, createdAt } = call;
  // The result keeps the order of the ids, and a missing id leaves undefined in its place, so the
  // responder's name cannot slip into the caller's. Profiles are looked up within the call's own
  // community.
  const [caller, responder] = useTracker(
    () =>
      [personId, responderId].map((id) =>
        id
          ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
              .findOne({ personId: id, communityId })
              ?.getFullName()
          : undefined,
      ),
    [personId, responderId, communityId],
  );
  // A caller without a name gets the placeholder, while the responder's cell stays empty until the
  // call has been answered.
  return (
    <tr>
      <td className="calls_caller">{caller || NAME_NOT_SHOWN}</td>
      <td className="calls_staff">{respondedAt && responder}</td>
      <td className="calls_time">{createdAt && format(createdAt, { showDate: true, showTime: true })}</td>
      <td className="calls_length">{lengthOf(call)}</td>
      <td className="calls_outcome">{outcomeOf(call)}</td>
    </tr>
  );
}

/** Those with a field can be sorted by it. */
const COLUMNS = [
  { title: "Caller" },
  { title: "Answered by" },
  { title: "Called", field: "createdAt" },
  { title: "Length" },
  { title: "Outcome", field: "respondedAt" },
] as const;

type Props = Readonly<{
  styleName: StyleName;
  onSort: (sortBy: readonly Readonly<{ field: string }>[]) => void;
  communityId: string;
  searchBy: readonly object[];
  sortBy: readonly Sort[];
}>;

/** The calls to a booth, with what became of them. */
export function TalkNowList({ styleName, onSort, communityId, searchBy, sortBy }: Props) {
  const [limit, setLimit] = useState(PAGE);
  const { dataFetched: calls = [], isLoading } = useBySearchData({
    collection: COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW,
    subscriptionName: "organizations/talkNow#bySearch",
    getDefaultTerms: () => ({ communityId, sortBy }),
    getSearchTerms: () => ({ searchBy }),
    // The start stays at 0 and the limit grows, so a longer request covers the earlier rows too
    // and nothing has to be joined together.
    getPaginationTerms: () => ({ skip: 0, limit }),
  });
  // Loading matters only while there are no calls; rows at hand stay on the page during a further
  // request.
  if (calls.length === 0)
    return isLoading ? (
      <Loading />
    ) : (
      <EmptyState
        icon="far fa-phone"
        title="Nobody has called yet"
        text="During the trade-show hours members can call your booth from your page."
      />
    );
  // A full limit is taken as a sign that more may follow. With exactly 20 calls the button shows,
  // and pressing it raises the limit to 40, after which 20 < 40 hides it.
  return (
    <>
      <table className="data-table m-calls">
        <thead>
          <tr>
            {COLUMNS.map((column) => (
              <TableHeaderColumn
                key={column.title}
                tagName="th"
                {...("field" in column && {
                  columnId: column.field,
                  sortBy,
                  // Passes the field alone, without a direction, which is left to whoever handles
                  // `onSort`.
                  onClick: () => onSort([{ field: column.field }]),
                })}
              >
                {column.title}{" "}
              </TableHeaderColumn>
            ))}
          </tr>
        </thead>
        <tbody>
          {calls.map((call) => (
            <Row key={call._id} call={call} />
          ))}
        </tbody>
      </table>
      {calls.length >= limit && (
        <button
          type="button"
          {...styleName("button", "m-outline m-small")}
          onClick={() => setLimit(limit + PAGE)}
        >
          Show more
        </button>
      )}
    </>
  );
}
