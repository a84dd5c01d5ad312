/*
 * Draws a link to the page where a new private message to the recipient is written. recipientAware
 * supplies the community, the viewer's profile and the recipient, and the permission decides
 * whether there is a link at all. The id of the form is exported beside it for other modules.
 */
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import { mayMessage } from "korvessa-ui/components/shared/controls/permissions";
import type { Member } from "korvessa-ui/components/shared/controls/permissions";
import { recipientAware } from "korvessa-ui/components/shared/controls/recipient";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { FormattedMessage } from "korvessa-vendor/react-intl";

export { mayMessage as isAllowed } from "korvessa-ui/components/shared/controls/permissions";

/** The form in which a private message is written. */
export const PRIVATE_MESSAGE_FORM_ID = "privateMessageForm";

type Props = ControlLooks &
  Readonly<{
    community: Community;
    profile?: Member | undefined;
    recipientId?: string | null | undefined;
    recipient?: RecordIn<"people-profiles"> | undefined;
  }>;

/** Leads to a new private message to the person of the page. */
export const SendMessageControl = recipientAware(function SendMessageControl({
  community,
  profile,
  recipientId,
  recipient,
  ...looks
}: Props) {
  // Runs before the early return because it is a hook, so the check must cope with a recipient
  // that is still undefined.
  const isAllowed = useTracker(() => mayMessage(community._id, profile, recipient));
  if (!recipientId || !isAllowed) return null;
  // The looks are spread first, so a caller can style the link but cannot replace its icon or its
  // address.
  return (
    <ControlLink {...looks} icon="fal fa-comment" to={`/${APP_PATHS.INBOX}/new-message/${recipientId}`}>
      <FormattedMessage id="send.message" defaultMessage="Send message" />
    </ControlLink>
  );
});
