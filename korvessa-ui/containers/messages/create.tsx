/*
 * Decides whether the reader gets a form for a new message, and sends what was written. Without a
 * user there is a link to sign in, and without permission a refusal. On submit the message is put
 * together from the form and the forum and dispatched. For an answer, the read count and typing
 * time of the parent are then updated, and the caller hears the new id last.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { MessageCreateForm } from "korvessa-ui/components/messages/form/create";
import type { CreateFormProps, NewMessage } from "korvessa-ui/components/messages/form/create";
import type { BoardProps, Forum } from "korvessa-ui/components/messages/types";
import { useUnsentBack } from "korvessa-ui/components/messages/form/use-unsent-back";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useIsHere } from "korvessa-ui/hooks/use-is-here";
import { useMayWrite } from "korvessa-ui/hooks/use-may-write";
import type { AppDispatch } from "korvessa-ui/store-state";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { useDispatch } from "korvessa-vendor/react-redux";

type Props = CreateFormProps &
  Partial<Pick<BoardProps, "updateReadCount" | "updateLastTypedAt" | "widgetConfig" | "styleName" | "css">> &
  Readonly<{
    /** The name of the form. Each has a text of its own. */
    form: string;
    forumId?: string | undefined;
    forum?: Forum | undefined;
    /** What is answered. */
    parentId?: string | undefined;
    messageId?: string | undefined;
    level?: number | undefined;
    onMessageSent?: ((messageId: string) => void) | undefined;
  }>;

const SignIn = () => (
  <p className="new-message_closed">
    <Icon name="far fa-comment" /> <SignInLink>Sign in to write</SignInLink>
  </p>
);

const Refusal = () => (
  <p className="new-message_closed" role="status">
    <Icon name="far fa-comment-slash" /> You are not allowed to write here.
  </p>
);

const NamedForm = withReduxForm<NewMessage>({ form: "newMessageForm", disableWarnUnsavedForm: true })(
  MessageCreateForm,
);

/** Lets the reader write: a new topic, an answer, a line of a chat, a private message. */
export function MessagesCreate({ form, ...props }: Props) {
  const {
    forum,
    forumId = forum?._id,
    parentId,
    updateReadCount,
    updateLastTypedAt,
    onMessageSent,
    ...shown
  } = props;
  const { profile, userId } = useCurrentUser();
  // An explicit false in the props wins over the forum's flag, which || would not allow.
  const isAllowed = useMayWrite({ forumId, isPrivate: shown.isPrivate ?? forum?.isPrivate });
  const dispatch: AppDispatch = useDispatch();
  const isHere = useIsHere();
  // The hooks all stand above the early returns, because React needs the same hooks in each render
  // while userId and the permission may change.
  useUnsentBack(form, parentId);
  // Only null leads to the link; an undefined userId goes on to the check of the permission.
  if (userId === null) return <SignIn />;
  if (!isAllowed) return <Refusal />;
  const submit = async ({ subject, body, recipientsIds, isPrivate }: NewMessage): Promise<void> => {
    // An empty subject or list of recipients is left out altogether, since spreading "", 0 or
    // undefined adds no field.
    const message = {
      forumId,
      parentId,
      body,
      isPrivate: isPrivate ?? forum?.isPrivate ?? false,
      ...(subject && { subject }),
      ...(recipientsIds?.length && { recipientsIds }),
    };
    const messageId = await dispatch(appActions.getAction("messages", "create")({ message }));
    // Neither update is awaited, so the form does not wait for them.
    if (parentId) {
      void updateReadCount?.({ messageId: parentId });
      void updateLastTypedAt?.({ messageId: parentId });
    }
    if (messageId && isHere()) onMessageSent?.(messageId);
  };
  // The key mounts a fresh form when the name changes, so that each name keeps to its own
  // component state.
  return <NamedForm {...shown} key={form} form={form} profile={memberProfile(profile)} submit={submit} />;
}
