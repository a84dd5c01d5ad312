/*
 * Shows the body of a message, shortened where limits ask for it, with a control to unfold it, its
 * attachments and a line about replies. `shorten` works out the short form or gives the empty
 * text, and that result decides both what is drawn and whether the control appears. Whether the
 * body is unfolded is the only state kept here; the rest follows from the props.
 */
import { RelativeTime } from "korvessa-ui/components/messages/thread/relative-time";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { Attachments } from "korvessa-ui/components/shared/editors/attachments";
import { writeAddresses } from "korvessa-ui/components/shared/editors/text-editor/addresses";
import { Icon } from "korvessa-ui/components/shared/icon";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { hasContentFromTextWithAttachments } from "korvessa-utilities/common/attachments";
import type { MomentInput } from "korvessa-utilities/common/dates";
import { firstOf } from "korvessa-utilities/common/string";
import stripHtml, { sanitizeHtmlFromText, stripHtmlParagraphs } from "korvessa-utilities/common/strip-html";
import { encode } from "korvessa-vendor/html-entities";
import { useMemo, useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type Message = Readonly<{
  body?: string | null | undefined;
  lastActivityAt?: MomentInput;
  /** How many replies there are. */
  messagesCount?: number | null | undefined;
}>;

type Limits = Readonly<{
  textLimit?: number | undefined;
  paragraphCountLimit?: number | undefined;
  /** The shortened body is plain text. */
  stripAllHtml?: boolean | undefined;
  /** The body is never shortened, as long as it keeps its HTML. */
  disableOverflow?: boolean | undefined;
}>;

type Props<Shown> = Limits &
  Readonly<{
    /**
     * Its type is kept, so the click on the replies hands back the same message with all its own
     * fields.
     */
    message: Shown;
    /** Draws the body, which is stored HTML: it has to clean it. */
    messageRenderer?: ((message: Readonly<{ body: string }>) => ReactNode) | undefined;
    /**
     * Takes away only the control; the body is still shortened.
     */
    disableOverflowControls?: boolean | undefined;
    /**
     * Leaves out the attachments, which are otherwise read from the whole body, even while it is
     * shortened.
     */
    disableAttachments?: boolean | undefined;
    /** Says how many replies there are, if any. */
    showThreadReply?: boolean | undefined;
    onReplyExpandClick?: ((message: Shown) => void) | undefined;
  }>;

function shortenText(text: string, limit = Infinity): string {
  // Reaching the limit is enough: with a limit of 3, "1<2" becomes "1<2...", while with 4 it stays
  // as it is. Without a limit nothing is cut.
  return text.length >= limit ? `${firstOf(text, limit)}...` : text;
}

/** The shortened body as HTML; the empty text when the whole body is shown. */
function shorten(body: string, { stripAllHtml, disableOverflow, textLimit, paragraphCountLimit }: Limits) {
  // Comes first, so `disableOverflow` has no say over plain text. The result is drawn as HTML and
  // has to be encoded again: "1&lt;2" is stripped to "1<2", measured as three characters and then
  // turned back.
  if (stripAllHtml) return encode(shortenText(stripHtml(body), textLimit));
  // This first pass over the stored body only finds out whether it goes beyond the limits.
  // Addresses are turned into links just for a body that does, which is then cut in a second pass.
  if (disableOverflow || !stripHtmlParagraphs(body, { paragraphCountLimit, textLimit })) return "";
  // An address that is cut leads where the whole one does.
  const linked = sanitizeHtmlFromText(body, { transformText: writeAddresses });
  return stripHtmlParagraphs(linked, { paragraphCountLimit, textLimit });
}

const renderBody: NonNullable<Props<Message>["messageRenderer"]> = ({ body }) => (
  <RenderHtml html={body} shouldCleanImages shouldEmbedVideos linksAddresses />
);

type ReplyLineProps = Readonly<{ count: number; lastActivityAt: MomentInput; onClick: () => void }>;

const ReplyLine = ({ count, lastActivityAt, onClick }: ReplyLineProps) => (
  <div className="thread-participants" {...BUTTON_ROLE} onClick={onClick}>
    <span className="thread-participants_link">{count === 1 ? "1 Reply" : `${count} Replies`}</span>{" "}
    <span className="thread-participants_date">
      Last reply <RelativeTime className="" date={lastActivityAt} />
    </span>{" "}
    <span className="thread-participants_cta" data-cy="view-thread">
      View thread
    </span>{" "}
    <Icon name="fal fa-long-arrow-right thread-participants_arrow" />
  </div>
);

/** What somebody has written, shortened until more of it is asked for. */
export function MessageOverflow<Shown extends Message>({
  message,
  messageRenderer = renderBody,
  textLimit,
  paragraphCountLimit,
  stripAllHtml = false,
  disableOverflow = false,
  disableOverflowControls = false,
  disableAttachments = false,
  showThreadReply = false,
  onReplyExpandClick,
}: Props<Shown>) {
  const [isExpanded, setIsExpanded] = useState(false);
  // A count of null, undefined or 0 leaves out the line about replies.
  const { messagesCount, lastActivityAt } = message;
  const body = message.body ?? "";
  // For plain text any body that is not empty counts. Otherwise the helper decides, and a body
  // that is only a picture gets no text block, just its attachment.
  const hasContent = useMemo(
    () => (stripAllHtml ? body !== "" : hasContentFromTextWithAttachments(body)),
    [body, stripAllHtml],
  );
  const shortened = useMemo(
    () => shorten(body, { stripAllHtml, disableOverflow, textLimit, paragraphCountLimit }),
    [body, stripAllHtml, disableOverflow, textLimit, paragraphCountLimit],
  );
  // Looking at `isExpanded` as well keeps "Show less" in place if the body changes to one that
  // fits while it is unfolded. Plain text that is not empty always has a short form, so it gets
  // the control at any length: unfolding brings back its HTML.
  const hasControls = !disableOverflow && !disableOverflowControls && (isExpanded || shortened !== "");
  return (
    <>
      {hasContent && (
        <div className="message_body">{messageRenderer({ body: isExpanded ? body : shortened || body })}</div>
      )}
      {hasControls && (
        <a
          className="show-more"
          {...BUTTON_ROLE}
          aria-expanded={isExpanded}
          onClick={() => setIsExpanded(!isExpanded)}
        >
          {isExpanded ? "Show less" : "Show more"}
        </a>
      )}
      {!disableAttachments && <Attachments feed={body} preview />}
      {showThreadReply && messagesCount ? (
        <ReplyLine
          count={messagesCount}
          lastActivityAt={lastActivityAt}
          onClick={() => onReplyExpandClick?.(message)}
        />
      ) : null}
    </>
  );
}

export default MessageOverflow;
