/*
 * Builds the menu of one message from the reader's rights, the actions its parent hands in and the
 * message's own state. An entry needs both the right and the action, and the whole menu disappears
 * when no entry is left. Pinning starts at once, while deleting goes through a confirmation first;
 * a refusal of either ends as an alert through the store.
 */
import type { Actions, Message } from "korvessa-ui/components/messages/types";
import { show } from "korvessa-ui/actions/flashes";
import { ConfirmAction } from "korvessa-ui/components/shared/confirm-action";
import type { ActionProps } from "korvessa-ui/components/shared/confirm-action";
import { DropDown } from "korvessa-ui/components/shared/drop-down";
import { Icon } from "korvessa-ui/components/shared/icon";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { getCollection } from "korvessa-platform/collection/registry";
import stripHtml from "korvessa-utilities/common/strip-html";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_ALERT, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import { CRUD, GROUPS, TARGET_ROLES, WHEN } from "korvessa-utilities/constants/permissions";
import { truncate } from "korvessa-vendor/lodash";
import { useDispatch } from "korvessa-vendor/react-redux";
import type { ReactNode } from "korvessa-vendor/react";

/**
 * Leaving out `destroy`, `pin` or `linkToMessage` takes away its entry, whatever the reader's
 * rights are.
 */
type Props = Readonly<{
  message: Message;
  destroy?: Actions["destroy"] | undefined;
  pin?: Actions["pin"] | undefined;
  /** The address at which the message is found again. */
  linkToMessage?: string | undefined;
}>;

/** What the community's rules let the reader do; the server asks them again. */
function useRights(message: Message) {
  const { communityId } = message;
  const { profile, userId } = useCurrentUser();
  return useTracker(() => {
    // Without a signed-in user and a profile there is no source to check, so both answers are no
    // and the rules are not asked.
    if (userId === null || !profile) return { mayDelete: false, mayPin: false };
    const permissions = getCollection(COLLECTIONS_NAMES.PERMISSIONS);
    // Both questions use the action for destroying and differ in the rest: deleting is asked for
    // the profile and this very message, with ownership taken into account, pinning for the user's
    // id and a fixed role.
    const check = { communityId, action: CRUD.DESTROY };
    return {
      mayDelete: permissions.can({
        ...check,
        source: profile,
        target: message,
        options: { when: WHEN.OWNER, group: GROUPS.MESSAGES },
      }),
      mayPin: permissions.can({
        ...check,
        source: userId,
        target: TARGET_ROLES.MEETINGS_PRIVATE_PIN,
        options: { group: GROUPS.MESSAGES },
      }),
    };
  }, [message, communityId, profile, userId]);
}

/** So much of a message tells it from the others. */
const SHOWN_LENGTH = 140;

/**
 * A parameter of type `never` accepts handlers whatever event they expect, including the one that
 * `ConfirmAction` passes in.
 */
type EntryProps = Readonly<{ icon: string; onClick: (event: never) => void; children: ReactNode }>;

const Entry = ({ icon, onClick, children }: EntryProps) => (
  <li>
    <button type="button" className="message_menu-entry" onClick={onClick}>
      <Icon name={`far fa-${icon}`} /> {children}
    </button>
  </li>
);

/**
 * Given to `ConfirmAction` as its trigger, which supplies the text and a click that asks first
 * instead of deleting.
 */
const DeleteEntry = ({ actionText, onClick }: ActionProps) => (
  <Entry icon="trash-alt" onClick={onClick}>
    {actionText}
  </Entry>
);

const PARTS = {
  around: { className: "message_controls" },
  button: { className: "message_menu-button" },
  list: { className: "message_menu" },
} as const;

/** What can be done with a message: a list behind a button, which is there only if something can be done. */
export default function MessageControls({ message, destroy, pin, linkToMessage }: Props) {
  const dispatch: AppDispatch = useDispatch();
  const { mayDelete, mayPin } = useRights(message);
  // A right alone is not enough. For pins the message counts too: a top message can be pinned and
  // unpinned, a reply only unpinned.
  const canDelete = mayDelete && destroy !== undefined;
  // Replies stay in the order in which they were written.
  const canPin = mayPin && pin !== undefined && (!message.parentId || message.isPinned);
  if (!canDelete && !canPin && !linkToMessage) return null;

  // Takes the rejections of `pin`, `destroy` and the clipboard. The click handlers discard their
  // promises, so without it a refusal would go unnoticed by the reader.
  const tell = (reason: unknown): void => {
    dispatch(show(String(reason), FLASH_ALERT));
  };
  // The path is completed with the address of the present page, since a relative one would be of
  // no use once pasted elsewhere.
  const copy = (path: string): void => {
    navigator.clipboard.writeText(new URL(path, window.location.href).href).then(
      () => dispatch(show("The link is copied.", FLASH_SUCCESS)),
      () => tell("The browser does not let this page copy the link."),
    );
  };
  // In the confirmation, tags are removed before the text is cut, so no tag is split. The limit of
  // 140 includes the dots: 200 characters become 137 and "...". A body with no text left is called
  // "a picture".
  return (
    <DropDown
      As="div"
      title="More"
      label={<Icon name="far fa-ellipsis-h" />}
      parts={PARTS}
      data-cy="message-controls"
    >
      {linkToMessage && (
        <Entry icon="link" onClick={() => copy(linkToMessage)}>
          Copy link
        </Entry>
      )}
      {canPin && (
        <Entry icon="thumbtack" onClick={() => void pin(message._id).catch(tell)}>
          {message.isPinned ? "Unpin" : "Pin to the top"}
        </Entry>
      )}
      {canDelete && (
        <ConfirmAction
          ActionComponent={DeleteEntry}
          title="Delete this message?"
          okText="Delete"
          dispatch={dispatch}
          onAction={() => void destroy(message._id).catch(tell)}
        >
          {/* Lines of a lively chat move under the pointer: it may be another one that is meant. */}
          <p>
            <strong>{message.authorProfile()?.getFullName() || "Unknown person"}</strong>:{" "}
            {truncate(stripHtml(message.body), { length: SHOWN_LENGTH }) || "a picture"}
          </p>
          {message.messagesCount ? "What was answered to it goes too." : "It cannot be brought back."}
        </ConfirmAction>
      )}
    </DropDown>
  );
}
