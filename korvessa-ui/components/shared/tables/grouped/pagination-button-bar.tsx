/*
 * Draws the manager's top and bottom loaders as two pagination buttons, so that the manager
 * supplies what they do.
 */
import { PaginationButton } from "korvessa-ui/components/shared/tables/grouped/pagination-button";
import type { Manager } from "korvessa-ui/composers/paginable/manager";

type Props = Readonly<{
  count?: number | undefined;
  limit?: number | undefined;
  PaginableManager: Pick<Manager, "LoaderTop" | "LoaderBottom">;
}>;

/** Leads through the pages of a list that has more than one. */
export function PaginationButtonBar({ count = 0, limit = 0, PaginableManager }: Props) {
  // With a limit of 20, a count of 20 draws nothing and 21 draws the bar. When both are missing, 0
  // <= 0 draws nothing either.
  if (count <= limit) return null;
  const { LoaderTop, LoaderBottom } = PaginableManager;
  return (
    <div className="pagination">
      <ul className="pagination-list">
        <li>
          <LoaderTop component={PaginationButton} />
        </li>
        <li>
          <LoaderBottom component={PaginationButton} />
        </li>
      </ul>
    </div>
  );
}
