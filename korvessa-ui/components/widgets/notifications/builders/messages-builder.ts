/*
 * Builds the cards for messages, one builder for public conversations and one for private
 * messages. Both return null without message data, shorten the text in the same way and fall back
 * on the default photo. Only the private card carries a read state and a reply button.
 */
import type {
  CardModel,
  FormatMessage,
  NotificationDocument,
} from "korvessa-ui/components/widgets/notifications/builders/card-model";
import {
  MESSAGE_LENGTH,
  openAction,
  stripHtml,
  toPath,
  truncate,
} from "korvessa-ui/components/widgets/notifications/builders/texts";
import { NOTIFICATION_ACTIONS } from "korvessa-utilities/constants/notifications";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

/**
 * The tags go first, so they neither count towards the length nor get cut in half. A text of 30
 * characters keeps at most 24 and ends with an ellipsis, 25 in all.
 */
const shorten = (html: string | undefined): string => truncate(stripHtml(html), MESSAGE_LENGTH);

/** Somebody has answered in a conversation that the reader follows, or begun one at their booth. */
export function publicMessageBuilder(
  { _id, type, createdAt, navigationUrl, messageData }: NotificationDocument,
  formatMessage: FormatMessage,
): CardModel | null {
  if (!messageData) return null;
  const { sendingPersonName, sendingPersonPhotoUrl, messageContent, parentMessageContent } = messageData;
  // Shortened for the title only. Which title is used depends on the full parent text: with one it
  // is a reply, without one a new discussion.
  const parentMessageContentTruncated = shorten(parentMessageContent);
  return {
    _id,
    type,
    createdAt,
    title: formatMessage(
      parentMessageContent
        ? {
            id: "person.replied.to.message",
            defaultMessage: "{sendingPersonName} replied to {parentMessageContentTruncated}",
          }
        : {
            id: "person.began.discussion",
            defaultMessage: "{sendingPersonName} has begun a discussion at your booth",
          },
      { sendingPersonName, parentMessageContentTruncated },
    ),
    description: shorten(messageContent),
    avatarName: sendingPersonName,
    avatarUrl: sendingPersonPhotoUrl || DEFAULT_PROFILE_IMAGE_URL,
    redirectTo: navigationUrl,
  };
}

/** Somebody has written to the reader alone. */
export function privateMessageBuilder(
  { _id, type, read, createdAt, navigationUrl, messageData }: NotificationDocument,
  formatMessage: FormatMessage,
): CardModel | null {
  if (!messageData) return null;
  const { sendingPersonName, sendingPersonPhotoUrl, messageContent } = messageData;
  // An address like "inbox/1" becomes "/inbox/1", while a full URL stays as it is. A missing
  // address stays missing, and then the card has no `actions` key at all.
  const redirectTo = navigationUrl && toPath(navigationUrl);
  return {
    _id,
    type,
    createdAt,
    headerText: "Inbox",
    title: formatMessage(
      {
        id: "person.sent.you.a.new.private.message",
        defaultMessage: "{sendingPersonName} sent you a new private message.",
      },
      { sendingPersonName },
    ),
    description: shorten(messageContent) || null,
    avatarName: sendingPersonName,
    avatarUrl: sendingPersonPhotoUrl || DEFAULT_PROFILE_IMAGE_URL,
    redirectTo,
    isUnread: !read,
    ...(redirectTo && {
      actions: [
        openAction(
          NOTIFICATION_ACTIONS.REPLY,
          formatMessage({ id: "actions.reply", defaultMessage: "Reply" }),
          redirectTo,
        ),
      ],
    }),
  };
}
