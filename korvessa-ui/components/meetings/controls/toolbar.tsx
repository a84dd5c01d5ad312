/*
 * Adapts the general ListToolbar to meetings. It passes on a fixed selection of the list's props,
 * adds the extra attributes for the collection and filter target, and plugs in the meetings' own
 * cancel dialog and printable-view controls.
 */
import { RemoveConfirm } from "korvessa-ui/components/meetings/controls/remove-confirm";
import { ToolbarControls } from "korvessa-ui/components/meetings/controls/toolbar-controls";
import type { ToolbarProps } from "korvessa-ui/components/shared/lists/toolbar";
import { withExtraAttributes } from "korvessa-ui/containers/shared/lists/extra-attributes";
import { ListToolbar } from "korvessa-ui/containers/shared/lists/toolbar";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { pick } from "korvessa-vendor/lodash";

const { MEETINGS } = COLLECTIONS_NAMES;

/** Of what a list of meetings gives, its toolbar learns this. The bar in which it is searched the list draws itself. */
const KNOWN = [
  "agendaView",
  "disableActions",
  "filterTarget",
  "getSelectionMeta",
  "isSelected",
  "onClearSearch",
  "onQuickSkip",
  "onSearchByFields",
  "onSort",
  "remove",
  "searchBy",
  "select",
  "setAgendaView",
  "unselect",
  "widgetConfig",
] as const satisfies readonly (keyof ToolbarProps)[];

/**
 * The sorts arrive as sortBy and go on as defaultSorts, so callers cannot pass the latter name.
 */
type Props = Omit<ToolbarProps, "defaultSorts"> & Readonly<{ sortBy?: readonly Sort[] | undefined }>;

/** The toolbar of a list of meetings. */
export function MeetingsListToolbar(props: Props) {
  // These props are handled apart from KNOWN because they get defaults, a new name or further
  // entries. A new prop reaches ListToolbar just when it is added to KNOWN or passed on explicitly
  // below.
  const { attributes, filterTarget, sortBy, showSwitch = true, switchMods = "" } = props;
  return (
    <ListToolbar
      {...pick(props, KNOWN)}
      {...{ showSwitch, switchMods }}
      collectionName={MEETINGS}
      attributes={withExtraAttributes(attributes, MEETINGS, filterTarget)}
      defaultSorts={sortBy}
      RemoveConfirm={RemoveConfirm}
      SwitchControlsComponent={ToolbarControls}
    />
  );
}

export default MeetingsListToolbar;
