/*
 * Pairs each stored choice of agenda with the function that reads it from a person; the list of
 * values and the lookup by value both derive from that one table.
 */
import { byValue, storedValuesOf, table } from "../table";

type PersonWithAgenda<Agenda> = Readonly<{ getAgenda(): Agenda; getPendingAgenda(): Agenda }>;

export type UserAgendaFilter = Readonly<{
  value: string;
  /**
   * Generic in each call, so the table needn't know the agenda's type.
   */
  getAgenda: <Agenda>(person: PersonWithAgenda<Agenda>) => Agenda;
}>;

/** Which part of the reader's agenda a component of a campaign shows. */
export const USER_AGENDA_FILTER_TYPES = table({
  ALL: { value: "all", getAgenda: (person) => person.getAgenda() },
  PENDING: { value: "pending", getAgenda: (person) => person.getPendingAgenda() },
} satisfies Readonly<Record<string, UserAgendaFilter>>);

export const USER_AGENDA_FILTER_TYPES_VALUES = storedValuesOf(USER_AGENDA_FILTER_TYPES);

export const USER_AGENDA_FILTER_TYPES_BY_VALUE = byValue<UserAgendaFilter>(USER_AGENDA_FILTER_TYPES);
