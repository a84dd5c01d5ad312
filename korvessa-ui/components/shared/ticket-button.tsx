/*
 * Draws a link that opens the help desk's widget over the page. A click first stops the browser's
 * own action, then has the widget loaded, with one callback that opens it and another that leads
 * to the page for requests.
 */
import { zendeskLoadWidget, zendeskWidgetCall } from "korvessa-ui/actions/zendesk-widget";
import { openExternalLink } from "korvessa-ui/components/shared/app-link-helpers";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { APP_SUPPORT_NEW_REQUEST_URL } from "korvessa-utilities/constants/get-support";
import type { HTMLAttributes, ReactNode } from "korvessa-vendor/react";

const openWidget = (): void => {
  zendeskWidgetCall("open");
  zendeskWidgetCall("show");
  zendeskWidgetCall("helpCenter:setSuggestions", { labels: ["Attendee FAQ"] });
};

/** Opens the help desk over the page; where that cannot be, its page for requests. */
export function openTicketClickHandler(event: Readonly<{ preventDefault: () => void }>): void {
  event.preventDefault();
  zendeskLoadWidget(openWidget, () => openExternalLink(APP_SUPPORT_NEW_REQUEST_URL, true));
}

export type TicketButtonProps = Omit<HTMLAttributes<HTMLElement>, "onClick"> &
  Readonly<{ label?: ReactNode; "data-cy"?: string | undefined; "data-m"?: string | undefined }>;

/**
 * The order of the properties counts: a caller may replace what BUTTON_ROLE sets, but not the
 * click handler, which comes last.
 */
export const TicketButton = ({ label, ...rest }: TicketButtonProps) => (
  <a {...BUTTON_ROLE} {...rest} onClick={openTicketClickHandler}>
    {label}
  </a>
);
