import type { DATE_HEADING, TIME_HEADING } from "korvessa-ui/components/paginable/agenda";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import type { Behavior } from "korvessa-ui/composers/paginable/options";

type Jump = Behavior<never, Readonly<{ date: string }>>;

/** With this an agenda is drawn under its days and times, and moved to one of them. */
export type AgendaManager = Manager<
  typeof TIME_HEADING | typeof DATE_HEADING,
  { scrollToHour: Jump; scrollToDay: Jump }
>;
