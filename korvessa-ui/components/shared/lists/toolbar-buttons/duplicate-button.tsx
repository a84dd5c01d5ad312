/*
 * Shows a toolbar button that copies the selected rows, or warns when none is selected:
 * useSelection is called while rendering, as a hook must be, and wraps duplicate into the click
 * handler.
 */
import { ActionButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/action-button";
import { useSelection } from "korvessa-ui/components/shared/lists/toolbar-buttons/use-selection";
import type { SelectionMeta } from "korvessa-ui/components/shared/search-filter-sort/search-filter-sort";

type Props = Readonly<{ getSelectionMeta?: (() => SelectionMeta) | undefined; duplicate: () => void }>;

/** Makes copies of what is selected in a list. */
export const DuplicateButton = ({ getSelectionMeta, duplicate }: Props) => (
  <ActionButton
    icon="far fa-copy"
    id="duplicate"
    text="Duplicate"
    onClick={useSelection("duplicate", getSelectionMeta)(duplicate)}
  />
);
