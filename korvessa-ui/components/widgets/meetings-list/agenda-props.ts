import type { AgendaManager } from "korvessa-ui/components/meetings/agenda-manager";
import type { CardsProps, ListedMeeting } from "korvessa-ui/components/meetings/table/group";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import type { TableEntry } from "korvessa-ui/composers/redux-table/actions";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import type { Community } from "korvessa-ui/contexts/community";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AgendaViewType } from "korvessa-utilities/constants/agenda";

/** What the container of the agenda brings. */
type AgendaData = WidgetViewProps<"MeetingsList"> &
  Omit<CardsProps, "agendaView" | "attributes" | "community" | "styleName"> &
  Pick<TableEntry, "searchBy" | "sortBy" | "skip" | "skipTo"> &
  Pick<
    TableHandlers,
    "onSearch" | "onSearchByFields" | "onClearSearch" | "onSort" | "onQuickSkip" | "onScan"
  > &
  Readonly<{
    agendaView: AgendaViewType;
    setAgendaView: (view: AgendaViewType) => void;
    attributes: readonly RecordIn<"profiles-attributes">[];
    labels: readonly RecordIn<"labels">[];
    calendar: RecordIn<"meetings-calendars"> | undefined;
    community: Community;
    filterCount: number;
    totalCount: number;
    isLoading?: boolean | undefined;
    filterId?: string | undefined;
    limit?: number | undefined;
    /** The list has gone there before it was drawn. */
    isAtPresent?: boolean | undefined;
    meetings: readonly ListedMeeting[];
    /** Shows the member's own agenda. */
    showMyAgenda: boolean;
    className?: string | undefined;
    minimized?: boolean | undefined;
    /** The page that the agenda fills. */
    page?: Readonly<{ name?: string | undefined }> | undefined;
    isMobile?: boolean | undefined;
  }>;

/** What its views get besides. */
export type AgendaProps = AgendaData &
  Readonly<{
    PaginableManager: AgendaManager;
    /** The place of the day that is in view. */
    dayBandActiveIndex?: number | undefined;
    daySwitcherVisible: boolean;
    quickSkipperEnabled: boolean;
    quickSkipperVisible: boolean;
    onToggleQuickSkipperShow: (isShown: boolean) => void;
  }>;
