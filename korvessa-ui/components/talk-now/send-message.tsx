/*
 * Tells a caller that a certain person did not pick up and, if they may write private messages,
 * offers a form to leave one. The wrappers at the end look up the recipient, forum and
 * organization, so that a parent need pass little more than the recipient's id and a callback.
 * Sending and cancelling both end by dropping the draft and clearing the recipient. Nothing is
 * shown until the recipient's profile is there.
 */
import { PRIVATE_MESSAGE_FORM_ID } from "korvessa-ui/components/shared/controls/send-message-controls";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { forgetDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import forumsByIsPrivate from "korvessa-ui/containers/helpers/messages/forums/by-is-private";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import byRecipientId from "korvessa-ui/containers/helpers/people/profiles/by-recipient-id";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { useMayWrite } from "korvessa-ui/hooks/use-may-write";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { ComponentProps, ReactNode } from "korvessa-vendor/react";

type Recipient = RecordIn<"people-profiles">;
type Organization = RecordIn<"organizations">;

/**
 * The three omitted props are set in here: form is derived from the recipient, and the other two
 * are declared anew below. Whatever else MessagesCreate takes can be passed through.
 */
type Props = Omit<ComponentProps<typeof MessagesCreate>, "form" | "forum" | "recipientId"> &
  Readonly<{
    /** Who has not answered. */
    recipientId: string;
    recipient?: Recipient | undefined;
    /**
     * Called with null when the reader is done, so that the parent takes this panel away.
     */
    setRecipientId: (recipientId: null) => void;
    /**
     * Replaces the standard sentence. If it returns null or undefined, the standard one is shown
     * after all.
     */
    customText?: (recipient: Recipient, organization: Organization | undefined) => ReactNode;
    forum?: RecordIn<"messages-forums"> | undefined;
    organization?: Organization | undefined;
  }>;

/** Lets somebody write to whom they could not reach. */
function LeaveMessage({
  recipientId,
  recipient,
  setRecipientId,
  customText,
  forum,
  organization,
  ...form
}: Props) {
  const mayWrite = useMayWrite({ isPrivate: true });
  // Comes after the hook, which must run in each render, and before the text, which needs the
  // recipient's name.
  if (!recipient) return null;
  // What was begun for one person is not offered for the next.
  const formId = `${PRIVATE_MESSAGE_FORM_ID}-${recipientId}`;
  // Serves both onMessageSent and onCancel. The draft is stored per recipient, so formId must be
  // the same here as on the form, or the text would turn up again at the next missed call to that
  // person.
  const done = (): void => {
    forgetDraft(formId);
    setRecipientId(null);
  };
  // Without the right to write, the sentence about the missed call remains, but both its closing
  // invitation and the form are left out.
  return (
    <div className="talkNowPopup_sendMessage">
      <p className="talkNowPopup_sendMessage_helptext">
        {customText?.(recipient, organization) ?? (
          <>
            <b>{recipient.getFullName()}</b>
            {organization && (
              <>
                {" "}
                from <b>{organization.name}</b>
              </>
            )}{" "}
            was not able to pick up your call.{mayWrite && " Leave a message instead:"}
          </>
        )}
      </p>
      {mayWrite && (
        <MessagesCreate
          {...form}
          form={formId}
          forum={forum}
          forumId={forum?._id}
          recipientId={recipientId}
          isPrivate
          requireRecipients
          showHeader={false}
          showAvatar={false}
          showImageControlLabel={false}
          textareaPlaceholder="Send a message"
          onMessageSent={done}
          onCancel={done}
        />
      )}
    </div>
  );
}

/**
 * The step that adds staffOrganizationId reads recipient, so it depends on byRecipientId having
 * supplied it. While there is no recipient the id is undefined, and the text manages without an
 * organization.
 */
export const SendMessage = compose(
  currentPersonAware(),
  byRecipientId(),
  forumsByIsPrivate(),
  adds("withStaffOrganizationId", ({ recipient }: Readonly<{ recipient?: Recipient | undefined }>) => ({
    staffOrganizationId: recipient?.staffOrganizationId,
  })),
  withOrganization()(),
)(LeaveMessage);
