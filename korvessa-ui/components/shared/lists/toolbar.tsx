/*
 * Draws the bar over a list: search or saved filter, select-all box, view switch, progress sign
 * and the buttons that act on rows. shouldRender first turns the props into a plan of booleans; a
 * part then appears if the plan says so and, where it needs a callback or a component, if that was
 * given too. No state is kept here: selection, search and removal belong to the caller and are
 * reached through the props.
 */
import type { ListFilterProps } from "korvessa-ui/components/shared/lists/list-filter/list-filter";
import { shouldRender } from "korvessa-ui/components/shared/lists/toolbar-helpers";
import type { ToolbarCommunity, ToolbarOffer } from "korvessa-ui/components/shared/lists/toolbar-helpers";
import { ActionButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/action-button";
import { AssignButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/assign-button";
import { DeleteButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/delete-button";
import { DuplicateButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/duplicate-button";
import { ExportButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/export-button";
import SearchFilterSort from "korvessa-ui/containers/shared/search-filter-sort";
import type { AgendaViewType } from "korvessa-utilities/constants/agenda";
import type { FilterTarget } from "korvessa-utilities/constants/filter-targets";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { clsx } from "korvessa-vendor/clsx";
import { pick } from "korvessa-vendor/lodash";
import { Suspense } from "korvessa-vendor/react";
import type { ComponentProps, ComponentType, ReactNode } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { AppLink } from "korvessa-ui/components/shared/app-link";

// Only administrators see it.
const ListFilter = lazyPart(() => import("korvessa-ui/components/shared/lists/list-filter/list-filter"));
/**
 * The Suspense around it has no fallback, so its place stays empty until the templates have
 * loaded.
 */
const CampaignTemplates = lazyPart(
  () => import("korvessa-ui/components/communication/campaign-templates-list/campaign-templates-list"),
);

/**
 * Taken from the components themselves, so that props which are merely handed through keep the
 * signatures expected there.
 */
type Delete = ComponentProps<typeof DeleteButton>;
type Assign = ComponentProps<typeof AssignButton>;
type Bar = ComponentProps<typeof SearchFilterSort>;

/**
 * For shouldRender the presence of things like remove or assign is enough, so the offer leaves
 * them unknown; here they get the types that the drawn parts need. showToggle is left out because
 * Toolbar sets it itself. The props of the search bar are optional, which is why Toolbar checks
 * them before drawing it.
 */
export type ToolbarProps = Omit<
  ToolbarOffer,
  | "SwitchControlsComponent"
  | "assign"
  | "community"
  | "duplicate"
  | "exportAllType"
  | "filter"
  | "getSelectionMeta"
  | "isSelected"
  | "remove"
> &
  Partial<Omit<Bar, "showToggle">> &
  Omit<ListFilterProps, "filterTarget"> &
  Partial<Omit<ComponentProps<typeof ExportButton>, "handleExport">> &
  Readonly<{
    collectionName?: string | undefined;
    /** The kind of saved filters that the list can have. */
    filterTarget?: FilterTarget | undefined;
    community?: ToolbarCommunity | null | undefined;
    /** Whether a row is selected; without one, whether all are. */
    isSelected?: ((row?: unknown) => boolean) | undefined;
    /**
     * The select-all box calls this and unselect without a row, meaning the whole list.
     */
    select?: ((row?: unknown) => void) | undefined;
    unselect?: ((row?: unknown) => void) | undefined;
    remove?: Delete["remove"] | undefined;
    RemoveModal?: Delete["RemoveModal"];
    RemoveConfirm?: Delete["RemoveConfirm"];
    assign?: Assign["assign"] | undefined;
    AssignConfirm?: Assign["AssignConfirm"];
    duplicate?: (() => void) | undefined;
    /**
     * Both the export button and the one for exporting all need it; without it neither is drawn.
     */
    handleExport?: ((value: string) => void) | undefined;
    /** What the list is exported as when nothing is selected. */
    exportAllType?: string | undefined;
    /**
     * Drawn only if showSwitch is set too and, where there is a widgetConfig, if that has its own
     * showSwitch on.
     */
    SwitchControlsComponent?: ComponentType<SwitchProps> | undefined;
    getSwitchContent?: (() => ReactNode) | undefined;
    switchMods?: string | undefined;
    /** How an agenda is shown, and the way to show it otherwise. */
    agendaView?: SwitchProps["agendaView"];
    setAgendaView?: SwitchProps["setAgendaView"];
    /** Takes the template from which the selected people are written to. */
    onCampaignTemplateSelected?: ((id: string, name: string | undefined) => void) | undefined;
    /** Stands behind everything else. */
    children?: ReactNode;
  }>;

/**
 * The toolbar hands these on without reading them, so it is up to the switch which of them it
 * uses.
 */
export type SwitchProps = Readonly<{
  getSwitchContent?: (() => ReactNode) | undefined;
  switchMods?: string | undefined;
  agendaView?: AgendaViewType | undefined;
  setAgendaView?: ((view: AgendaViewType) => void) | undefined;
}>;

const SelectAll = ({
  isSelected,
  select,
  unselect,
}: Pick<ToolbarProps, "isSelected" | "select" | "unselect">) => {
  // A missing isSelected counts as not all selected. The click goes by this answer: with three of
  // five rows selected the box is unticked and calls select, with all five it is ticked and calls
  // unselect.
  const isAll = isSelected?.() ?? false;
  return (
    <label className="toolbar_select">
      <input type="checkbox" checked={isAll} onChange={() => (isAll ? unselect?.() : select?.())} />
      <FormattedMessage id="select.all" defaultMessage="Select all" />
    </label>
  );
};

/** What stands over a list: its search or its saved filter, and what can be done with its rows. */
export function Toolbar(props: ToolbarProps) {
  // Made anew at each render from the whole props object, of which shouldRender takes the fields
  // it knows. A true flag does not yet mean that the callback is there, hence the second checks in
  // the markup.
  const plan = shouldRender(props);
  const { community, collectionName, getSelectionMeta, remove, assign, duplicate, handleExport } = props;
  const { exportAllType, SwitchControlsComponent: Switch, getSwitchContent, switchMods } = props;
  // A list that shows the bar elsewhere gives its counts to that one alone.
  const hasBar = plan.search && props.totalCount !== undefined && props.onSearchByFields !== undefined;
  // Held as constants so that the check in the markup narrows them; spread from props alone they
  // would stay optional for the search bar. If one of the four is missing, the bar is not drawn.
  // For totalCount just undefined counts as missing, so a list with 0 records keeps its search.
  const { onSearchByFields, onSort, onQuickSkip, onClearSearch } = props;
  // The buttons stand inside the group that plan.actions governs, so it outweighs their own flags:
  // with remove but no getSelectionMeta, and neither export-all nor meeting requests, deleteButton
  // is true and yet no button is drawn. Export all passes exportAllType straight to handleExport,
  // without the choice of types that ExportButton can offer. Where props are spread, the checked
  // values come after them so that they win.
  return (
    <div className="toolbar">
      {hasBar && onSearchByFields && onSort && onQuickSkip && onClearSearch && (
        <SearchFilterSort
          {...props}
          {...{ onSearchByFields, onSort, onQuickSkip, onClearSearch }}
          showToggle
        />
      )}
      {plan.listFilterSelect && (
        <Suspense>
          <ListFilter {...props} />
        </Suspense>
      )}
      {plan.select && <SelectAll {...props} />}
      {plan.switcher && Switch && (
        <Switch {...{ getSwitchContent, switchMods }} {...pick(props, ["agendaView", "setAgendaView"])} />
      )}
      {plan.progress && (
        <span className="toolbar_progress" role="status">
          <i className="far fa-circle-notch fa-spin" aria-hidden />
          <span className="unseen">Loading</span>
        </span>
      )}
      {plan.actions && (
        <div className={clsx("toolbar_buttons", plan.select && "m-selection")}>
          {plan.exportButton && handleExport && <ExportButton {...props} handleExport={handleExport} />}
          {plan.showExportAllButton && handleExport && exportAllType && (
            <ActionButton
              icon="far fa-download"
              id="export.all"
              text="Export all"
              onClick={() => handleExport(exportAllType)}
            />
          )}
          {plan.deleteButton && remove && (
            <DeleteButton
              {...{ community, getSelectionMeta, remove }}
              RemoveModal={props.RemoveModal}
              RemoveConfirm={props.RemoveConfirm}
            />
          )}
          {plan.assignButton && assign && (
            <AssignButton
              {...{ collectionName, community, getSelectionMeta, assign }}
              AssignConfirm={props.AssignConfirm}
            />
          )}
          {plan.duplicateButton && duplicate && <DuplicateButton {...{ getSelectionMeta, duplicate }} />}
          {plan.wantToMeetButton && (
            <AppLink className="toolbar_action-button m-outline m-small" to={getUrl("WANT_TO_MEET")}>
              <FormattedMessage id="want.to.meet" defaultMessage="Want to meet" />
            </AppLink>
          )}
          {plan.campaignTemplatesListButton && props.onCampaignTemplateSelected && (
            <Suspense>
              <CampaignTemplates
                placeHolder="Write to them"
                onCampaignTemplateSelected={props.onCampaignTemplateSelected}
              />
            </Suspense>
          )}
        </div>
      )}
      {props.children}
    </div>
  );
}
