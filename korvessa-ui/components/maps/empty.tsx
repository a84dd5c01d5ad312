import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";

/** Stands where a map would be. */
export const Empty = () => (
  <div className="no-content">
    <EmptyState
      className="m-transparent"
      icon="fal fa-map"
      title="No map found"
      text={isAdmin ? "To add one, click on the 'Add Map' button" : "The organizers have not added one yet."}
    />
  </div>
);
