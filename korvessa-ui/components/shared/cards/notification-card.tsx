/*
 * Draws one notification: a picture or icon, the texts, and a button for each action. The model
 * brings both what is shown and the handlers, and the card keeps no state of its own. With
 * fromReducer it is a pop-up, which leaves out the time, the mark for unread and the dismiss
 * button. Where there is a redirectTo, the title becomes a link that runs onClick and then onOpen;
 * a pop-up without one takes a click on its body instead.
 */
import { PersonImage } from "korvessa-ui/components/person/person-image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Initials } from "korvessa-ui/components/shared/initials";
import type { CardBodyProps } from "korvessa-ui/components/shared/cards/card";
import { RelativeTime } from "korvessa-ui/components/messages/thread/relative-time";
import type { CardModel } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { cropImage } from "korvessa-utilities/common/images";
import { NOTIFICATION_ACTIONS } from "korvessa-utilities/constants/notifications";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";
import { clsx } from "korvessa-vendor/clsx";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = CardBodyProps<Readonly<{ _id: string }>> &
  Readonly<{
    /**
     * Carries the handlers as well as the texts, so the card needs no lookup by kind of
     * notification.
     */
    notification: CardModel;
    /** Stands in the list item of somebody else. */
    nested?: boolean | undefined;
    /** Pops up at the edge of the screen. */
    fromReducer?: boolean | undefined;
    /** Follows a click on the card. */
    onOpen?: (() => void) | undefined;
  }>;

/** The answers that somebody waits for stand out. */
const PRIMARY: readonly string[] = [NOTIFICATION_ACTIONS.ACCEPT, NOTIFICATION_ACTIONS.REPLY];

/** The kit gives links in notices its own colour. */
const PLAIN = { color: "inherit" } as const;

/**
 * The size asked of cropImage, the same for avatars and other images.
 */
const PICTURE = { width: 96, height: 96 } as const;

/** A picture of whom or what it is about, else the icon of its kind. */
function Sign({ avatarUrl, avatarName, image, icon }: CardModel) {
  // An avatar wins over an image; the image counts only when avatarUrl is null or undefined.
  const picture = avatarUrl ?? image;
  // The default picture tells nobody apart, so a known name takes its place with its first two
  // words: "Ana Maria Lopez" gives "Ana" and "Maria". Without a name the default picture itself is
  // drawn by the next branch.
  if (avatarName && picture === DEFAULT_PROFILE_IMAGE_URL)
    return <Initials className="notification-card_picture" names={avatarName.split(" ").slice(0, 2)} />;
  if (picture)
    return (
      <PersonImage
        className={clsx("notification-card_picture", !avatarUrl && "m-square")}
        photoUrl={cropImage(picture, PICTURE)}
        alt=""
      />
    );
  // Hidden from screen readers, as the icon only decorates the texts beside it. An empty icon name
  // gets the bell too, because of || in place of ??.
  return (
    <span className="notification-card_icon" aria-hidden>
      <Icon name={icon || "far fa-bell"} />
    </span>
  );
}

/** One notification: what has happened, when, and what can be done about it. */
export default function NotificationCard({ notification, fromReducer = false, onOpen }: Props) {
  const { createdAt, headerText, title, description, redirectTo, actions = [], isUnread } = notification;
  const { onClick, onDismiss } = notification;
  // The notification's own handler runs before the owner of the card hears of it. Either may be
  // missing.
  const open = (): void => {
    onClick?.();
    onOpen?.();
  };
  /** A click anywhere on a pop-up is one on what it says. Its links and buttons answer for themselves. */
  const clickPopUp = ({ target }: MouseEvent): void => {
    // The target can be an icon or a piece of text deep inside a button, so closest looks through
    // its ancestors too. The instanceof check is needed because an EventTarget need not have
    // closest.
    if (target instanceof Element && !target.closest("a, button")) onClick?.();
  };
  // The handler on the whole card is set only without redirectTo. Otherwise the title link already
  // runs onClick, and the card must not do so as well.
  return (
    <div
      className={clsx("notification-card", fromReducer && "m-pop-up")}
      onClick={fromReducer && !redirectTo ? clickPopUp : undefined}
    >
      <Sign {...notification} />
      <div className="notification-card_body">
        {(headerText || (createdAt && !fromReducer)) && (
          <div className="notification-card_meta">
            {headerText && <span>{headerText}</span>}
            {createdAt && !fromReducer && (
              <RelativeTime date={createdAt} className="notification-card_time" />
            )}
          </div>
        )}
        {title && (
          <strong className="notification-card_title">
            {redirectTo ? (
              <AppLink
                className="notification-card_link"
                style={PLAIN}
                to={redirectTo}
                openInNewTab={notification.redirectShouldOpenOnNewTab}
                onClick={open}
              >
                {title}
              </AppLink>
            ) : (
              title
            )}
          </strong>
        )}
        {description && <div className="notification-card_text">{description}</div>}
        {actions.length > 0 && (
          <div className="notification-card_actions">
            {actions.map((action) => (
              <button
                key={action.text}
                type="button"
                className={clsx("button m-small", !PRIMARY.includes(action.type ?? "") && "m-secondary")}
                onClick={(event) => {
                  // Keeps the click from handlers of elements around the button, such as a link or
                  // list item that holds the card.
                  event.stopPropagation();
                  // The router is read from the global at the time of the click, not when the card
                  // is drawn.
                  action.onClick({ appRouter: globalThis.appRouter });
                  onOpen?.();
                }}
              >
                {action.text}
              </button>
            ))}
          </div>
        )}
      </div>
      {isUnread && !fromReducer && (
        <span className="notification-card_new">
          <span className="unseen">New</span>
        </span>
      )}
      {onDismiss && !fromReducer && (
        <button
          type="button"
          className="notification-card_dismiss"
          aria-label="Dismiss"
          onClick={(event) => {
            // Dismissing runs neither onClick nor onOpen, and the click must not reach what
            // surrounds the card either.
            event.stopPropagation();
            onDismiss();
          }}
        >
          <Icon name="far fa-times" />
        </button>
      )}
    </div>
  );
}
