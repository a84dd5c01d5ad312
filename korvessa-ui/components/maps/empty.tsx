import { EmptyState } from "korvessa-ui/components/shared/empty-state";

/** Stands where a map would be. */
export const Empty = () => (
  <div className="no-content">
    <EmptyState
      className="m-transparent"
      icon="fal fa-map"
      title="No map found"
      text="To add one, click on the 'Add Map' button"
    />
  </div>
);

export default Empty;
