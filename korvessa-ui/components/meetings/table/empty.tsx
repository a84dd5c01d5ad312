import { EmptyState } from "korvessa-ui/components/shared/empty-state";

/** Stands in the place of an agenda without meetings. */
export const Empty = () => (
  <div className="listing empty">
    <div className="no-content">
      <EmptyState className="m-transparent" icon="fal fa-handshake-alt" title="No meetings found" />
    </div>
  </div>
);

export default Empty;
