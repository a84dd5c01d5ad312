import { Icon } from "korvessa-ui/components/shared/icon";
import { Toolbar } from "korvessa-ui/components/shared/lists/toolbar";
import type { ToolbarProps } from "korvessa-ui/components/shared/lists/toolbar";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import { useSavedFilter } from "korvessa-ui/containers/shared/lists/use-saved-filter";
import { compose } from "korvessa-ui/util/compose/composer";

/** Administrators can save a filter for the list in the place of its search. */
function ToolbarWithFilter(props: ToolbarProps) {
  const { canEdit, isOpen, toggle, filter } = useSavedFilter(props);
  return (
    <Toolbar {...props} {...(isOpen && { ...filter, showListFilter: true })}>
      {canEdit && (
        <button
          type="button"
          className="toolbar_filter"
          aria-pressed={isOpen}
          title="Who is in this list"
          onClick={toggle}
        >
          <Icon name={isOpen ? "far fa-search" : "far fa-filter"} />
          <span>{isOpen ? "Back to the search" : "List filter"}</span>
        </button>
      )}
    </Toolbar>
  );
}

/** The toolbar of a list. What the list does not give, the toolbar does not offer. */
export const ListToolbar = compose(
  communityAware({ callerName: "ListToolbar" }),
  withAppContext,
)(ToolbarWithFilter);
