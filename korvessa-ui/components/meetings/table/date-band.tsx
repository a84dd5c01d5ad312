/*
 * Draws the heading of one day in the agenda, with the logo above the date when the view is for
 * printing. A day without a date still gets a heading, with a fixed text.
 */
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { Community } from "korvessa-ui/contexts/community";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { LONG_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import type { Moment } from "korvessa-utilities/common/dates";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import type { Ref } from "korvessa-vendor/react";

type Props = Readonly<{
  date?: Moment | undefined;
  id?: string | undefined;
  paginableRef?: PaginableRef | undefined;
  innerRef?: Ref<never> | undefined;
  agendaView?: string | null | undefined;
  community?: Pick<Community, "printLogoImage"> | undefined;
}>;

/** The day over its meetings. On paper each day begins with the event's logo. */
export function DateBand({ date, id, paginableRef, innerRef, agendaView, community }: Props) {
  const format = useDateTimeFormatter();
  // This is falsy for views on the screen and for communities without a logo, and then no image is
  // drawn.
  const logo = getAgendaView(agendaView).isPrintable && community?.printLogoImage()?.url;
  // The heading takes one ref, so paginableRef is called with innerRef when both are given.
  return (
    <h2 className="dayband" id={id} ref={innerRef && paginableRef ? paginableRef(innerRef) : paginableRef}>
      {logo && <img className="print-logo" src={logo} alt="" />}
      {date ? format(date, { showDate: true, dateFormat: LONG_WEEKDAY }) : "No date set"}
    </h2>
  );
}

export default DateBand;
