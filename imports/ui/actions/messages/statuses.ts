/*
 * Builds the actions for likes, reading and typing on a message, each sent through `crudAction` to
 * its server method.
 */
import toggleLiked from "korvessa-api/api/messages/statuses/methods/toggle-liked";
import updateLastTypedAt from "korvessa-api/api/messages/statuses/methods/update-last-typed-at";
import updateReadCount from "korvessa-api/api/messages/statuses/methods/update-read-count";
import crudAction from "imports/ui/actions/util/crud-action";

type Read = Readonly<{ messageId: string; readUntil?: Date }>;

/**
 * Picks out `messageId` alone, so other fields of the caller's object are not sent along.
 */
const onMessage = ({ messageId }: Readonly<{ messageId: string }>) => ({ messageId });

export const statusesActions = {
  toggleLiked: crudAction(toggleLiked, onMessage),
  updateReadCount: crudAction(updateReadCount, ({ messageId, readUntil }: Read) => ({
    messageId,
    readUntil,
  })),
  updateLastTypedAt: crudAction(updateLastTypedAt, onMessage),
};

declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    "messages-statuses": typeof statusesActions;
  }
}
