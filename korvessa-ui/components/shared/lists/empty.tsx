import { EmptyState } from "korvessa-ui/components/shared/empty-state";

/** Stands in the place of a list in which nothing was found. */
export const EmptyList = () => (
  <div className="listing empty">
    <div className="no-content">
      <EmptyState
        className="m-transparent"
        icon="fal fa-frown"
        title="No item found"
        text="Sorry, there is nothing to display here"
      />
    </div>
  </div>
);
