/*
 * Draws a heading with an icon and a line of text where a list has no messages. One flag chooses
 * between two such blocks; they differ in icon and message ids, and the heading of the private one
 * also carries a data-cy mark.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { FormattedMessage } from "korvessa-vendor/react-intl";

/**
 * Left out or undefined it counts as false, so the general wording is shown.
 */
type Props = Readonly<{ isPrivate?: boolean | undefined }>;

/** Stands in the place of an inbox without messages. */
export const Empty = ({ isPrivate = false }: Props) =>
  isPrivate ? (
    <div className="is-empty">
      <h3 className="is-empty_heading" data-cy="is-empty-heading">
        <Icon name="is-empty_icon fal fa-mailbox" />
        <FormattedMessage id="private.messages.empty" defaultMessage="You Have No Private Messages" />
      </h3>
      <p className="is-empty_text">
        <FormattedMessage
          id="private.messages.empty.details"
          defaultMessage="You have not sent or received any private messages yet."
        />
      </p>
    </div>
  ) : (
    <div className="is-empty">
      <h3 className="is-empty_heading">
        <Icon name="is-empty_icon fal fa-inbox-in" />
        <FormattedMessage id="you.have.no.messages" defaultMessage="You Have No Messages" />
      </h3>
      <p className="is-empty_text">
        <FormattedMessage
          id="messages.empty"
          defaultMessage="You have not sent or received any messages yet"
        />
      </p>
    </div>
  );
