/*
 * Pairs the server's message methods with the arguments of the page's actions: a new message is
 * wrapped as `doc`, while deleting and pinning take the bare id, which `byId` wraps as
 * `messageId`.
 */
import create from "korvessa-api/api/messages/methods/create";
import destroy from "korvessa-api/api/messages/methods/destroy";
import pin from "korvessa-api/api/messages/methods/pin";
import crudAction from "imports/ui/actions/util/crud-action";

type NewMessage = Readonly<{ message: Record<string, unknown> }>;

const byId = (messageId: string) => ({ messageId });

export const messagesActions = {
  create: crudAction(create, ({ message }: NewMessage) => ({ doc: message })),
  destroy: crudAction(destroy, byId),
  pin: crudAction(pin, byId),
};

declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    messages: typeof messagesActions;
  }
}
