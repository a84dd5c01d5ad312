import { AppLink } from "korvessa-ui/components/shared/app-link";
import { TicketButton } from "korvessa-ui/components/shared/ticket-button";
import type { TicketButtonProps } from "korvessa-ui/components/shared/ticket-button";
import { useCommunity } from "korvessa-ui/hooks/use-community";

/** Leads to whoever helps: the event's own page for that, else the help desk. */
export function SupportButton({ label, ...rest }: TicketButtonProps) {
  const { hideSupportLink, supportLink, openInNewTab } = useCommunity() ?? {};
  if (hideSupportLink) return null;
  if (!supportLink) return <TicketButton label={label} {...rest} />;
  return (
    <AppLink {...rest} to={supportLink} openInNewTab={openInNewTab ?? false}>
      {label}
    </AppLink>
  );
}
