import FlatThreadHeader from "korvessa-ui/components/messages/flat/thread/header";
import { bodyClasses } from "korvessa-ui/components/messages/thread/body-classes";
import type { BoardProps, Message as MessageRecord } from "korvessa-ui/components/messages/types";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { MessageOverflow } from "korvessa-ui/components/shared/message-overflow";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { hasAttachmentsFromText } from "korvessa-utilities/common/attachments";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { isEqual, pick } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";

type Props = Pick<BoardProps, "communityId" | "destroy" | "personId"> &
  Readonly<{
    message: MessageRecord;
    mostRecentMessage: MessageRecord | undefined;
    level: number;
    /** The conversation's link was followed. */
    onOpen?: (() => void) | undefined;
  }>;

const renderOwn = ({ body }: Readonly<{ body: string }>) => (
  <>
    <em>You: </em>
    <RenderHtml html={body} shouldCleanImages />
  </>
);

/** The list shows no pictures: a message of nothing else is known by the sign for one. */
const isPictureOnly = ({ body }: MessageRecord): boolean =>
  hasAttachmentsFromText(body) && stripHtml(body ?? "").trim() === "";

/** What is seen of a message. All but its time may change when its author leaves the event. */
const shownOf = (message: MessageRecord | undefined) => pick(message, ["_id", "authorId", "body"]);

const isSame = (previous: Props, next: Props): boolean =>
  previous.level === next.level &&
  isEqual(shownOf(previous.message), shownOf(next.message)) &&
  isEqual(shownOf(previous.mostRecentMessage), shownOf(next.mostRecentMessage));

/** A conversation of the inbox, with its latest message; on other levels a single message of one, in full. */
export const Message = currentPersonAware()(
  memo(function Message(props: Props) {
    const { message, mostRecentMessage, level, communityId, destroy, personId, onOpen } = props;
    const isConversation = level === 0;
    const latest = mostRecentMessage ?? message;
    const isOwn = isConversation && latest.authorId === personId;
    const content = (
      <>
        <FlatThreadHeader
          communityId={communityId}
          message={message}
          level={level}
          destroy={destroy}
          sentAt={isConversation ? latest.createdAt : message.createdAt}
        />
        {isConversation && isPictureOnly(latest) ? (
          <div className="message_body">
            {isOwn && <em>You: </em>}
            <Icon name="far fa-image" aria-label="Picture" />
          </div>
        ) : (
          <MessageOverflow
            message={latest}
            messageRenderer={isOwn ? renderOwn : undefined}
            disableAttachments={isConversation}
            disableOverflow={!isConversation}
            disableOverflowControls={isConversation}
            textLimit={512}
            paragraphCountLimit={6}
          />
        )}
      </>
    );
    const className = bodyClasses(latest.body, "m-flat");
    // A message has links of its own, which must not lie within another one.
    return isConversation ? (
      <AppLink
        className={className}
        to={`/${APP_PATHS.INBOX}/${message._id}`}
        // The controls in the row keep it from leading anywhere.
        onClick={(event) => !event.defaultPrevented && onOpen?.()}
      >
        {content}
      </AppLink>
    ) : (
      <div className={className}>{content}</div>
    );
  }, isSame),
);
