/*
 * Shows a reader's notifications as cards, counts the unread ones as read after a short look, and
 * lets the reader dismiss one or all. The list hands its documents to a hook that collects the ids
 * that were unread, and those ids decide which cards keep their new mark after the documents
 * themselves turn to read. Each entry builds its card from its document. Dismissing and marking as
 * read only send calls: the list on the screen changes when the parent passes other documents.
 * Paging belongs to the parent too, which is asked to raise its skip when the end is reached.
 */
import clear from "korvessa-api/api/notifications/methods/clear-notifications";
import setAsRead from "korvessa-api/api/notifications/methods/set-notifications-as-read";
import { show } from "korvessa-ui/actions/flashes";
import { Card } from "korvessa-ui/components/shared/cards/card";
import NotificationCard from "korvessa-ui/components/shared/cards/notification-card";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { ListEnd } from "korvessa-ui/components/shared/lists/list-end";
import type { NotificationDocument } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { PAGINATION_VALUES } from "korvessa-ui/components/widgets/notifications/hooks";
import { useCard } from "korvessa-ui/components/widgets/notifications/use-card";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useFocusBeside } from "korvessa-ui/hooks/use-focus-return";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { call } from "korvessa-utilities/lib/ddp/call";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/** How long somebody looks at a notification until it counts as read. */
const GLANCE = 1500;

type ItemProps = Readonly<{
  document: NotificationDocument;
  /** It was new when the list was opened, and keeps its mark until the list is left. */
  isNew: boolean;
  styleName: StyleName;
  /**
   * Undefined for event updates, so their cards get no callback for dismissing.
   */
  onDismiss?: (() => void) | undefined;
}>;

function Item({ document, isNew, styleName, onDismiss }: ItemProps) {
  const card = useCard(document, useDispatch<AppDispatch>());
  const beside = useFocusBeside();
  // Comes after both hooks, since React needs the same hooks in the same order on every render. A
  // card without an id leaves no list entry.
  if (!card._id) return null;
  // The spread comes first, so isUnread follows the mark kept by the list and not what the card
  // says by now.
  const notification = { ...card, isUnread: isNew, onDismiss };
  return (
    <li data-cy={card.dataCy ?? "notification"} {...beside}>
      <Card
        item={{ _id: card._id }}
        type={CARD_TYPES.NOTIFICATION}
        Component={NotificationCard}
        className={clsx("m-notification", isNew && "m-new")}
        nested
        notification={notification}
        styleName={styleName}
      />
    </li>
  );
}

/** Marks as read what is on the screen. Answers which were new when they appeared. */
function useReading(notifications: readonly NotificationDocument[], isVisible: boolean): ReadonlySet<string> {
  // State is used here only to keep one Set for the life of the component. It is changed in place
  // and causes no render of its own.
  const [fresh] = useState(() => new Set<string>());
  const unread = notifications.filter(({ read }) => !read).map(({ _id }) => _id);
  // Runs during render, so the caller can ask the set in the same pass. Adding an id twice changes
  // nothing, and ids are not taken out when they turn to read.
  for (const id of unread) fresh.add(id);
  // Joined to a string because effects compare dependencies by identity: a new array with the same
  // ids would restart the timer on every render, while "a,b" equals "a,b".
  const ids = unread.join();
  useEffect(() => {
    // Nothing unread gives an empty string, which must stop here: splitting it would yield a list
    // with one empty id.
    if (!isVisible || !ids) return undefined;
    const timer = setTimeout(() => call(setAsRead, { ids: ids.split(",") }), GLANCE);
    // Hiding the list, leaving it or a change in the unread ids cancels the wait. If c joins a and
    // b after 1000 ms, all three are sent 1500 ms after that, in one call.
    return () => clearTimeout(timer);
  }, [ids, isVisible]);
  return fresh;
}

type Props = Readonly<{
  notifications?: readonly NotificationDocument[] | undefined;
  styleName: StyleName;
  /** The list scrolls within itself. */
  overflowScroll?: boolean | undefined;
  /**
   * Takes a function of the old skip, so a step is added to the latest value and not to one from
   * an earlier render.
   */
  setSkip: (change: (skip: number) => number) => void;
  hasMore: boolean;
  activeTab: string;
  isEventUpdate: boolean;
  isVisible?: boolean | undefined;
}>;

/**
 * One shared array, so a missing list does not make a new one on each render.
 */
const NONE: readonly NotificationDocument[] = [];

/** Somebody's notifications, the newest first. */
export function Notifications({
  notifications = NONE,
  styleName,
  overflowScroll = false,
  setSkip,
  hasMore,
  activeTab,
  isEventUpdate,
  isVisible = true,
}: Props) {
  const dispatch = useDispatch<AppDispatch>();
  const fresh = useReading(notifications, isVisible);
  const beside = useFocusBeside();
  // With an id one notification is cleared. Without one an empty object is sent, which is what
  // "Dismiss all" does.
  const dismiss = (_id?: string): void =>
    call(clear, _id ? { _id } : {}, undefined, (error: unknown) => {
      // Shows the reason the error carries, or a general sentence when there is none.
      dispatch(show(textOf(error, "reason") ?? "This could not be dismissed.", FLASH_WARNING));
    });
  // Must stay below the hooks, because the list can change between empty and filled while it is
  // mounted.
  if (notifications.length === 0)
    return (
      <EmptyState
        icon="fal fa-bell"
        title={isEventUpdate ? "No news yet" : "Nothing new"}
        text={
          isEventUpdate
            ? "What the organisers announce appears here."
            : "Messages, requests and reminders appear here."
        }
        className="m-transparent"
        styleName={styleName}
      />
    );
  return (
    <div className={clsx("notifications-list", overflowScroll && "m-scroll")} data-cy={activeTab}>
      {!isEventUpdate && (
        <div className="notifications-list_tools" {...beside}>
          <button type="button" className="button m-tertiary m-small" onClick={() => dismiss()}>
            Dismiss all
          </button>
        </div>
      )}
      <ul {...styleName("notificationsWrapper")}>
        {notifications.map((document) => (
          <Item
            key={document._id}
            document={document}
            isNew={fresh.has(document._id)}
            styleName={styleName}
            onDismiss={isEventUpdate ? undefined : () => dismiss(document._id)}
          />
        ))}
      </ul>
      {hasMore && (
        <ListEnd
          length={notifications.length}
          onReached={() => setSkip((skip) => skip + PAGINATION_VALUES.SKIP)}
        />
      )}
    </div>
  );
}
