import { MeetingsListToolbar } from "korvessa-ui/components/meetings/controls/toolbar";
import type { AgendaProps } from "korvessa-ui/components/widgets/meetings-list/agenda-props";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import { FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import type { PropsWithChildren } from "korvessa-vendor/react";

/** The toolbar of the agenda over one of its views. */
export function AgendaView({ children, ...props }: PropsWithChildren<AgendaProps>) {
  const { agendaView, setAgendaView, attributes, searchBy, sortBy, widgetConfig } = props;
  const { onClearSearch, onQuickSkip, onSearch, onSearchByFields, onSort } = props;
  // Every view that can be opened has a way back, also where people are not to choose between views.
  const isWayBack = Boolean(getAgendaView(agendaView).isPrintable);
  return (
    <>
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

export default AgendaView;
