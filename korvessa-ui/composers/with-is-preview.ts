import { withIsWithinPreview } from "korvessa-ui/composers/with-is-within-preview";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";

const mapState = ({ preview }: StoreState) => ({
  isPreview: preview && Boolean(preview.mode),
  resourceId: preview?.resourceId,
});

/** Adds whether the view is part of a preview, and the id of the record that is shown in it. */
export const withIsPreview = compose(withReduxConnect(mapState), withIsWithinPreview);
