/*
 * Finds the attachments in a message's HTML and draws each as a small picture that a click
 * enlarges. Each picture keeps its own enlarged state, and closes on its icon, on Escape or on
 * scrolling. Removing one takes its element out of the HTML and hands the result to the caller; no
 * copy is kept here, so the row changes only when a new feed comes in.
 */
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { Icon } from "korvessa-ui/components/shared/icon";
import { attachmentsConfig, attachmentTags, parseAttachments } from "korvessa-utilities/common/attachments";
import type { Attachment, AttachmentsConfig } from "korvessa-utilities/common/attachments";
import { cropImage } from "korvessa-utilities/common/images";
import { clsx } from "korvessa-vendor/clsx";
import { parseHtml } from "korvessa-vendor/html-parser";
import { useEffect, useMemo, useState } from "korvessa-vendor/react";
import type { ComponentType, MouseEvent, ReactNode } from "korvessa-vendor/react";

const SIZE = { width: 600, height: 600, fit: "max" };

/** Whoever scrolls on, by more pixels than a finger shakes, has seen enough of the large picture. */
const SCROLLED_AWAY = 10;

type ContentProps = Readonly<{ attachment: Attachment }>;

const AttachedImage = ({ attachment: { id, src } }: ContentProps) => (
  <img
    id={id ?? undefined}
    className="attachment_image"
    src={cropImage(src, SIZE)}
    alt="Message attachment"
  />
);

type ViewProps = Readonly<{
  attachment: Attachment;
  AttachmentContent: ComponentType<ContentProps>;
  /** Takes the place of what would be drawn. */
  content?: ReactNode;
  onRemove?: (() => void) | undefined;
}>;

type CloseProps = Readonly<{ label: string; onClick: () => void }>;

const CloseIcon = ({ label, onClick }: CloseProps) => {
  const click = (event: MouseEvent): void => {
    // The remove icon lies within the element that enlarges on a click. Without this, removing an
    // attachment would enlarge it too.
    event.stopPropagation();
    onClick();
  };
  return <Icon {...BUTTON_ROLE} name="attachment_remove fal fa-times" aria-label={label} onClick={click} />;
};

function AttachmentView({ attachment, AttachmentContent, content, onRemove }: ViewProps) {
  const [isLarge, setIsLarge] = useState(false);
  useEffect(() => {
    // The listeners exist only while the picture is large, and the cleanup takes them away when it
    // closes or the component goes.
    if (!isLarge) return undefined;
    // Distance is measured from where the page stood on opening, in both directions. Opened at
    // 200, the picture stays at 210, since 10 is not more than the limit, and closes at 211 or at
    // 189.
    const start = window.scrollY;
    const followKey = (event: KeyboardEvent): void => {
      if (event.key === "Escape") setIsLarge(false);
    };
    const followScroll = (): void => {
      if (Math.abs(window.scrollY - start) > SCROLLED_AWAY) setIsLarge(false);
    };
    document.addEventListener("keydown", followKey);
    window.addEventListener("scroll", followScroll, { passive: true });
    return () => {
      document.removeEventListener("keydown", followKey);
      window.removeEventListener("scroll", followScroll);
    };
  }, [isLarge]);
  const className = `attachment attachment-${attachment.type}`;
  // The same drawing serves the small and the large view. Only null or undefined lets
  // AttachmentContent draw; any other content replaces it for every attachment in the row.
  const drawn = content ?? <AttachmentContent attachment={attachment} />;
  return (
    <>
      <div {...BUTTON_ROLE} className={className} aria-label="Enlarge" onClick={() => setIsLarge(true)}>
        {drawn}
        {onRemove && <CloseIcon label="Remove attachment" onClick={onRemove} />}
      </div>
      {isLarge && (
        <div className={`${className} m-full-screen`} role="dialog" aria-label="Attachment">
          {drawn}
          <CloseIcon label="Close" onClick={() => setIsLarge(false)} />
        </div>
      )}
    </>
  );
}

type Props = Readonly<{
  /** The HTML that holds the attachments. */
  feed: string | null | undefined;
  config?: AttachmentsConfig;
  className?: string;
  /** Gets the HTML without the attachment that was removed. */
  onChange?: (feed: string) => void;
  /** Nothing can be removed. */
  preview?: boolean;
  AttachmentContent?: ComponentType<ContentProps>;
  content?: ReactNode;
}>;

/**
 * Works on a freshly parsed document and leaves the given text untouched. Elements are narrowed by
 * the tags of the attachment's type, and the first with the same id goes; without a match nothing
 * is removed.
 */
function withoutAttachment(feed: string, { type, id }: Attachment): string {
  const { body } = parseHtml(feed);
  const found = [...body.querySelectorAll(attachmentTags[type])].find(
    (element) => element.getAttribute("id") === id,
  );
  found?.remove();
  // Gives the markup within the body, without the document around it that parsing adds.
  return body.innerHTML;
}

/** The pictures that come with a message, in a row. */
export function Attachments({
  feed,
  config = attachmentsConfig,
  className,
  onChange,
  preview = false,
  AttachmentContent = AttachedImage,
  content,
}: Props) {
  // Parses again only for another feed or config. The default config is one shared object; a
  // caller that builds its own on each render would have the feed parsed each time.
  const attachments = useMemo(() => (feed ? parseAttachments({ feed, config }) : []), [feed, config]);
  if (!feed || attachments.length === 0) return null;
  // In a preview onRemove is undefined, which leaves the remove icon out while enlarging still
  // works.
  return (
    <div className={clsx("attachments", className)}>
      {attachments.map((attachment, index) => (
        <AttachmentView
          key={attachment.id ?? index}
          attachment={attachment}
          AttachmentContent={AttachmentContent}
          content={content}
          onRemove={preview ? undefined : () => onChange?.(withoutAttachment(feed, attachment))}
        />
      ))}
    </div>
  );
}
