/*
 * Draws the form for writing a message and sends it in one of two ways. The full form goes through
 * handleSubmit and empties its text only after the submit has resolved. The short form hands each
 * line to useLines, which empties the text at once and sends behind the writer's back. Both work
 * on the same body field and on the draft kept under the form's name, which is read back on mount
 * and forgotten when the text becomes empty. Recipients and privacy start from the props.
 */
import { Recipients } from "korvessa-ui/components/messages/form/recipients";
import { useLines } from "korvessa-ui/components/messages/form/use-lines";
import { Field } from "korvessa-ui/components/forms/field";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { TextEditorLabeled } from "korvessa-ui/components/forms/formatted/labeled/text-editor";
import { formInitialize } from "korvessa-ui/components/mixins/FormInitialize";
import { avatarOf } from "korvessa-ui/components/messages/thread/participant";
import { Portrait } from "korvessa-ui/components/person/portrait";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import {
  deserializeEditorText,
  serializeEditorText,
} from "korvessa-ui/components/shared/editors/text-editor/text-form";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { forgetDraft, KeepDraft, readDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { whenComplete } from "korvessa-ui/composers/with-redux-form/on-its-way";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { FocusReturn } from "korvessa-ui/hooks/use-focus-return";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { useShouldDisableChat } from "korvessa-ui/hooks/use-should-disable-chat";
import { isTouched } from "korvessa-utilities/common/is-touched";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { KeyboardEvent, Ref, SyntheticEvent } from "korvessa-vendor/react";
import { getIn, useForm } from "korvessa-vendor/react-final-form";

export type NewMessage = Readonly<{
  subject?: string | null;
  /** Stored rich text. */
  body?: string | null;
  /**
   * Missing, null and an empty array count alike as nobody chosen.
   */
  recipientsIds?: readonly string[] | null;
  isPrivate?: boolean;
}>;

export type CreateFormProps = Readonly<{
  /** Through it the caller puts the focus into the text. */
  bodyRef?: Ref<HTMLTextAreaElement> | undefined;
  onCancel?: (() => void) | undefined;
  /** To whom the message goes from the beginning. */
  recipientId?: string | undefined;
  isPrivate?: boolean | undefined;
  /**
   * Shows the choice of recipients and holds back sending until at least one is chosen. Without it
   * a text alone is enough.
   */
  requireRecipients?: boolean | undefined;
  /**
   * On by default, but the portrait also needs a profile.
   */
  showAvatar?: boolean | undefined;
  showHeader?: boolean | undefined;
  showSubject?: boolean | undefined;
  showImageControlLabel?: boolean | undefined;
  /** One line that grows, for a chat: Enter sends it. */
  useShortForm?: boolean | undefined;
  /**
   * The text gets the focus only if no subject is shown and no recipient has still to be chosen;
   * otherwise the focus goes to those fields.
   */
  autoFocus?: boolean | undefined;
  textareaPlaceholder?: string | undefined;
  tagName?: "section" | "div" | undefined;
}>;

type Props = CreateFormProps &
  FormProps<NewMessage> &
  Readonly<{
    styleName: StyleName;
    /** The writer. */
    profile?: RecordIn<"people-profiles"> | undefined;
    /**
     * Must reject when the message was not accepted: the full form then keeps its text, and the
     * short one treats the line as refused.
     */
    submit: (values: NewMessage) => Promise<unknown>;
  }>;

/** What was typed while the message was on its way is the beginning of the next one. */
function withoutSent(typed: unknown, sent: NewMessage["body"]): string | null {
  // Nothing was added since the sending, or the field is already empty: null clears it.
  if (typeof typed !== "string" || typed === sent) return null;
  // Both are compared as text, not in their stored form. If "Hello" was sent and "Hello there"
  // stands in the field now, "there" remains and is serialized again. If the beginning was changed
  // to "Hallo there", it no longer starts with what was sent, and the whole text stays.
  const [now = "", before = ""] = [typed, sent].map((body) => deserializeEditorText(body ?? "") ?? "");
  const rest = now.startsWith(before) ? now.slice(before.length).trimStart() : now;
  return rest ? serializeEditorText(rest) : null;
}

/**
 * The bodies are stored rich text; one that deserializes to nothing is listed as a picture.
 */
type LinesProps = Readonly<{ label: string; bodies: readonly string[]; className?: string }>;

/** Lines of a chat that have left the text and are not in the chat. */
const Lines = ({ label, bodies, className }: LinesProps) =>
  bodies.length > 0 && (
    <ul className={clsx("new-message_lines", className)} aria-label={label}>
      {bodies.map((body, index) => (
        <li key={index}>
          {label}: {deserializeEditorText(body) || "a picture"}
        </li>
      ))}
    </ul>
  );

const Closed = () => (
  <p className="new-message_closed" role="status">
    <Icon name="far fa-comment-slash" /> The chat is closed.
  </p>
);

/** Takes up what was typed here before, and forgets it once the text is empty again. */
function useDraft(form: string, change: Props["change"]): void {
  const body = useFormValue("body");
  // Holds the body as the effect last saw it, so that only a change from some text to none forgets
  // the draft. On mount both are still empty, and the draft survives for the effect below to read.
  const latestRef = useRef(body);
  useEffect(() => {
    // A draft that was taken back does not return.
    if (latestRef.current && !body) forgetDraft(form);
    // Noted after the comparison; before it, the old and the new body would be the same and no
    // draft would be forgotten here.
    latestRef.current = body;
  }, [form, body]);

  // Runs on mount and again under another form name. Only values that are not empty are written,
  // so a missing draft does not overwrite what the form was initialized with.
  useEffect(() => {
    const { body: typed, subject } = readDraft(form);
    if (typed) change("body", typed);
    if (subject) change("subject", subject);
  }, [form, change]);
}

/**
 * Joins both ways of sending in one set of fields. Button and keys end in post, which chooses
 * between send and sendLine by useShortForm.
 */
function MessageForm(props: Props) {
  const { form, styleName, profile, submit, handleSubmit, change, submitting, onCancel } = props;
  const { requireRecipients = false, showSubject = false, showAvatar = true, showHeader = false } = props;
  const { useShortForm = false, autoFocus = false, textareaPlaceholder = "Write a message" } = props;
  const { bodyRef, recipientId, tagName: Tag = "div", showImageControlLabel = true } = props;
  const isClosed = useShouldDisableChat();
  const body = useFormValue("body");
  const subject = useFormValue("subject");
  const recipientsIds = useFormValue("recipientsIds");
  // Reads the form at the moment of the call. After an await, the body of this render may be older
  // than what stands in the field.
  const { getState } = useForm();
  useDraft(form, change);
  const { sendLine, sending, refused, refusal } = useLines(form, submit);
  // Stands below the hooks, which have to run in the same order in every render, also when a chat
  // closes while the form is mounted.
  if (isClosed) return <Closed />;
  const hasRecipients = Array.isArray(recipientsIds) && recipientsIds.length > 0;
  // A subject is never demanded, even where its field is shown.
  const canSend = Boolean(body) && (hasRecipients || !requireRecipients);
  const send = handleSubmit(async (values) => {
    // A rejection ends the function here, so draft, subject and text outlast a failed send. After
    // success the current body is compared with the one in values, and what was typed during the
    // wait stays as the next message.
    await submit(values);
    forgetDraft(form);
    change("subject", null);
    change("body", withoutSent(getIn(getState().values, "body"), values.body));
  });
  // Called by the form's submit and by a key in the text, so currentTarget is either the form or
  // the textarea.
  const post = (event: SyntheticEvent<HTMLElement>): void => {
    event.preventDefault();
    // sendLine does not pass through handleSubmit and so does not set submitting: the next line
    // can be sent while this one is still on its way.
    if (useShortForm) whenComplete(event.currentTarget, sendLine);
    else send(event);
  };
  /** Escape gives up what has not been begun. */
  const leave = ({ key }: KeyboardEvent): void => {
    // Chosen recipients do not count as begun; only a body or a subject keeps the form open.
    if (key === "Escape" && !body && !subject) onCancel?.();
  };
  const press = (event: KeyboardEvent<HTMLTextAreaElement>): void => {
    // While an input method is composing, Enter confirms the characters and must not send them.
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    // Under a finger the key for the next line is the only one that makes it.
    const isMeant = useShortForm ? !event.shiftKey && !isTouched() : event.metaKey || event.ctrlKey;
    // Leaves before preventDefault, so a key that is not meant for sending does what it usually
    // does in a textarea. In the short form that is Shift+Enter, in the full one a bare Enter.
    if (!isMeant || submitting) return;
    // Also taken when nothing can be sent: Enter in an empty chat line adds no blank line.
    event.preventDefault();
    if (canSend) post(event);
  };
  // The refusal is spread after the props, so the reason for a refused line replaces the form's
  // own error in the alert. KeepDraft leaves out recipients and privacy, which begin anew from the
  // props.
  return (
    <Tag className={clsx("new-message", useShortForm && "m-short")}>
      {onCancel && <FocusReturn />}
      <KeepDraft name={form} except={["recipientsIds", "isPrivate"]} />
      {showHeader && <h3 className="new-message_header">New message</h3>}
      <Lines className="m-refused" label="Not sent" bodies={refused} />
      <Lines label="Sending" bodies={sending} />
      <form
        className="new-message_form"
        noValidate
        onSubmit={post}
        onKeyDown={leave}
        data-cy="new-message-form"
      >
        {showAvatar && profile && (
          <Portrait className="new-message_avatar" person={profile} photoUrl={avatarOf(profile)} />
        )}
        <fieldset className="new-message_fieldset">
          <FormAlert {...props} {...(refusal && { error: refusal, submitFailed: true })} />
          {requireRecipients && (
            <Recipients
              className="new-message_recipients"
              excludeCurrentPerson
              autoFocus={autoFocus && !recipientId}
            />
          )}
          {showSubject && (
            <Field
              name="subject"
              component={LabeledText}
              className="new-message_subject"
              field={{ placeholder: "Subject", "aria-label": "Subject", autoFocus }}
            />
          )}
          <Field
            name="body"
            component={TextEditorLabeled}
            className={clsx("new-message_content", !showImageControlLabel && "m-no-label")}
            placeholder={textareaPlaceholder}
            field={{
              "aria-label": textareaPlaceholder,
              rows: useShortForm ? 1 : 3,
              autoFocus: autoFocus && !showSubject && (!requireRecipients || Boolean(recipientId)),
              onKeyDown: press,
              ...(bodyRef && { ref: bodyRef }),
            }}
          />
          {!useShortForm && (
            <div className="new-message_footer">
              {onCancel && (
                <button type="button" {...styleName("button", "m-secondary m-small")} onClick={onCancel}>
                  Cancel
                </button>
              )}
              <Button
                isAppButton
                {...styleName("button", "m-small")}
                type="submit"
                label="Send"
                loading={submitting}
                disabled={submitting || !canSend}
                data-cy="send-message"
              />
            </div>
          )}
        </fieldset>
        {useShortForm && (
          <button
            type="submit"
            className="new-message_send"
            aria-label="Send"
            // The writer goes on in the text, on phones with the keyboard that is open.
            onMouseDown={(event) => event.preventDefault()}
            disabled={!canSend}
            data-cy="send-message"
          >
            <Icon name="fas fa-paper-plane" />
          </button>
        )}
      </form>
    </Tag>
  );
}

/**
 * Keys without a value are left out instead of being set to undefined. A recipientId "a1" with
 * isPrivate false gives recipientsIds ["a1"] and isPrivate false; without either prop the object
 * is empty. Privacy is compared with undefined because a plain truth test would drop false.
 */
const initialized = formInitialize(
  ({ recipientId, isPrivate }: Pick<CreateFormProps, "recipientId" | "isPrivate">) => ({
    ...(recipientId && { recipientsIds: [recipientId] }),
    ...(isPrivate !== undefined && { isPrivate }),
  }),
);

/** The form in which everything is written that members say to each other. What was typed stays until it is sent. */
export const MessageCreateForm = styleNames()(initialized(MessageForm));
