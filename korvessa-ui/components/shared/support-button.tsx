import { AppLink } from "korvessa-ui/components/shared/app-link";
import { TicketButton } from "korvessa-ui/components/shared/ticket-button";
import type { TicketButtonProps } from "korvessa-ui/components/shared/ticket-button";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

/** Not every installation has one, and its own page is not there either then. */
const hasHelpDesk = (): boolean =>
  globalThis.zE !== undefined ||
  Boolean(serviceAddress("supportWidget", "") || serviceAddress("support", ""));

/** Leads to whoever helps: the event's own page for that, else the help desk, if there is one. */
export function SupportButton({ label, ...rest }: TicketButtonProps) {
  const { hideSupportLink, supportLink, openInNewTab } = useCommunity() ?? {};
  if (hideSupportLink) return null;
  if (!supportLink) return hasHelpDesk() ? <TicketButton label={label} {...rest} /> : null;
  return (
    <AppLink {...rest} to={supportLink} openInNewTab={openInNewTab ?? false}>
      {label}
    </AppLink>
  );
}
