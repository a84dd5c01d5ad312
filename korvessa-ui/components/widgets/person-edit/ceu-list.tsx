/*
 * Shows a member's earned credits as a sortable table. reduxTable holds the order and passes it in
 * as sortBy, the hook fetches the credits in that order, and the table's onSort reports a new
 * choice back. At first the credits are ordered from low to high, with the newest first among
 * equals.
 */
import { CeuCreditList } from "korvessa-ui/components/ceu/list";
import { useCeuCreditList } from "korvessa-ui/components/ceu/use-list";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { isEqual } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  personId: string;
  communityId: string;
  styleName: StyleName;
  sortBy?: readonly Sort[];
  destroyRows?: readonly unknown[];
}> &
  Pick<TableHandlers, "onSort" | "onDestroyRows">;

/**
 * Decides when memo may skip a render. sortBy is compared by value, so a new array with the same
 * fields and orders does not redraw the table. Changes to styleName, destroyRows or the handlers
 * alone are ignored; a new prop that should redraw the list has to be compared here.
 */
const isSame = (old: Props, next: Props): boolean =>
  old.personId === next.personId && old.communityId === next.communityId && isEqual(old.sortBy, next.sortBy);

const CeuList = memo(function CeuList({ personId, communityId, styleName, sortBy, ...table }: Props) {
  const { formatMessage } = useIntl();
  const { isLoading, credits } = useCeuCreditList({ personId, communityId, sortBy });
  // Comes before the check for emptiness, or a member with credits would see "No Credits" while
  // they load.
  if (isLoading) return <Delayed />;
  if (credits.length === 0)
    return (
      <EmptyState
        icon="fal fa-university"
        title={formatMessage({ id: "no.credits", defaultMessage: "No Credits" })}
        text={formatMessage({ id: "no.ceu.credits.earned", defaultMessage: "No CEU credits earned" })}
        className="m-transparent m-filled"
        styleName={styleName}
      />
    );
  return (
    <div className="data-table">
      <CeuCreditList data={credits} keepData={false} multiSelectable={false} sortBy={sortBy} {...table} />
    </div>
  );
}, isSame);

/** The credits for continuing education that a member has earned at the event. */
export default reduxTable({
  name: "ceuListTable",
  destroyOnUnmount: true,
  defaults: {
    sortBy: [
      { field: "credits", order: SORT_ORDER.ASCENDING },
      { field: "createdAt", order: SORT_ORDER.DESCENDING },
    ],
  },
})(CeuList);
