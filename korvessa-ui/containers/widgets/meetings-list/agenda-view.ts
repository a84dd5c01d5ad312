import { QUERY_PARAMS } from "korvessa-ui/components/shared/tables/url-encodable/helpers";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { adds } from "korvessa-ui/util/compose/composer";
import { stringToObject, updateHash } from "korvessa-utilities/common/url/query-string-helper";
import { AGENDA_VIEWS_TYPES, getAgendaView } from "korvessa-utilities/constants/agenda";
import type { AgendaViewType } from "korvessa-utilities/constants/agenda";
import { valuesOf } from "korvessa-utilities/constants/table";
import { useCallback, useState } from "korvessa-vendor/react";

const PARAMETER = "view";
const VALUES = valuesOf(AGENDA_VIEWS_TYPES).map(({ value }) => value);
const toView = (value: unknown): AgendaViewType | undefined => VALUES.find((known) => known === value);

type Needed = Readonly<{
  widgetConfig?: WidgetConfigOf<"MeetingsList"> | undefined;
  skip?: number | undefined;
  limit?: number | undefined;
}>;

/**
 * How the agenda is shown. It opens as its administrators want it; what its reader has chosen instead the page's
 * address keeps.
 */
export const withAgendaView = adds("withAgendaView", ({ widgetConfig }: Pick<Needed, "widgetConfig">) => {
  const usual = toView(widgetConfig?.defaultView) ?? AGENDA_VIEWS_TYPES.TILES.value;
  const [chosen, choose] = useState(() => toView(stringToObject(window.location.hash)[PARAMETER]));
  const setAgendaView = useCallback((view: AgendaViewType): void => {
    choose(view);
    // A place in one view is none in another: the tiles open at the present hour again.
    updateHash({ [PARAMETER]: view, skip: 0, [QUERY_PARAMS.scroll]: [] });
  }, []);
  return { agendaView: chosen ?? usual, setAgendaView };
});

/** Calendar and paper show the whole agenda at once, the tiles one page after the other. */
export const withWholeAgenda = adds(
  "withWholeAgenda",
  ({ agendaView, skip, limit }: Needed & Readonly<{ agendaView: AgendaViewType }>) =>
    getAgendaView(agendaView).paginable ? { skip, limit } : { skip: 0, limit: undefined },
);
