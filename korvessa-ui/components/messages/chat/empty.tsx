/*
 * Draws a heading and a text for a chat without lines, each with a translatable default.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import type { ReactNode } from "korvessa-vendor/react";

/**
 * Each default applies on its own, and only for null or undefined; an empty string is kept and
 * leaves its place blank.
 */
type Props = Readonly<{ title?: ReactNode; message?: ReactNode }>;

/** Stands in the place of a chat in which nobody has written yet. */
export const Empty = ({ title, message }: Props) => (
  <div className="is-empty">
    <h3 className="is-empty_heading">
      <Icon name="is-empty_icon fal fa-inbox-in" />
      {title ?? <FormattedMessage id="no.messages" defaultMessage="No Messages" />}
    </h3>
    <p className="is-empty_text">
      {message ?? (
        <FormattedMessage
          id="no.messages.have.yet.been.sent"
          defaultMessage="No messages have yet been sent."
        />
      )}
    </p>
  </div>
);
