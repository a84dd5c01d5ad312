import { MeetingsListToolbar } from "korvessa-ui/components/meetings/controls/toolbar";
import type { AgendaProps } from "korvessa-ui/components/widgets/meetings-list/agenda-props";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import { FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import type { PropsWithChildren } from "korvessa-vendor/react";

/** The title and the toolbar of the agenda over one of its views. On phones the title is in the page's header. */
export function AgendaView({ children, ...props }: PropsWithChildren<AgendaProps>) {
  const { agendaView, setAgendaView, attributes, searchBy, sortBy, widgetConfig } = props;
  const { page, isMobile, minimized } = props;
  const { onClearSearch, onQuickSkip, onSearch, onSearchByFields, onSort } = props;
  // Every view that can be opened has a way back, also where people are not to choose between views.
  const isWayBack = Boolean(getAgendaView(agendaView).isPrintable);
  return (
    <>
      {page?.name && !isMobile && !minimized && <h1 className="flexlist_title">{page.name}</h1>}
      <MeetingsListToolbar
        {...{ agendaView, setAgendaView, attributes, searchBy, sortBy }}
        {...{ onClearSearch, onQuickSkip, onSearch, onSearchByFields, onSort }}
        filterTarget={FILTER_TARGETS.MEETINGS}
        widgetConfig={isWayBack ? { _id: widgetConfig._id, showSwitch: true } : widgetConfig}
      />
      {children}
    </>
  );
}
