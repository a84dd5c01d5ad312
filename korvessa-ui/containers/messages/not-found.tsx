import { Icon } from "korvessa-ui/components/shared/icon";

/** Stands in the place of a message that is gone. */
export const NotFound = () => (
  <div className="is-empty">
    <h3 className="is-empty_heading" data-cy="is-empty-heading">
      <Icon name="is-empty_icon fal fa-comments" />
      Not Found
    </h3>
    <p className="is-empty_text">This message could not be found.</p>
  </div>
);
