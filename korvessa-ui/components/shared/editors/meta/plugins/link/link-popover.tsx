/*
 * Shows a panel beside the link at the caret, either as a bar that displays the address or as a
 * form that changes it. The form keeps its entries to itself until they are applied, and then
 * hands them to the link helpers, which also fill the other links made in the same step. Finishing
 * the form moves the caret behind the link, so there is usually no link at the selection any more
 * and the panel goes away. A link still waiting for its address opens straight in the form.
 */
import Button from "korvessa-ui/components/forms/fields/button";
import TextInput from "korvessa-ui/components/forms/inputs/text";
import { useBeside } from "korvessa-ui/components/shared/editors/meta/editor/use-beside";
import { useState } from "korvessa-vendor/react";
import type { KeyboardEvent } from "korvessa-vendor/react";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import { ReactEditor, useSlate } from "korvessa-vendor/slate-react";
import type { Link } from "korvessa-vendor/slate/nodes";
import { completeAddress } from "./complete-address";
import { getInline, isPending, reapplyLink, removeLink } from "./helpers";
import { safeAddress } from "./html";

type Props = Readonly<{ link: Link; path: Path; onEnd: () => void }>;

function LinkForm({ link, path, onEnd }: Props) {
  const editor = useSlate();
  // In text mode the link holds only a filler, which is not offered as its text.
  const [text, setText] = useState(link.textMode ? "" : Node.string(link));
  const [href, setHref] = useState(link.href ?? "");
  // A link without an address starts with the box ticked; an existing one shows its own target.
  const [isInNewTab, setIsInNewTab] = useState(link.href ? link.target === "_blank" : true);
  const isUnsafe = href !== "" && !safeAddress(href);

  // Slate keeps a text node after each inline element, so there is a next place to put the caret.
  // Leaving a pending link that has no address removes it, which makes Escape a way to cancel.
  const end = (): void => {
    Transforms.select(editor, Editor.start(editor, Path.next(path)));
    ReactEditor.focus(editor);
    onEnd();
  };
  // An empty or refused address leaves the form open and the document untouched. Without a text
  // the address itself becomes the text, so the link does not end up empty.
  const save = (): void => {
    const address = completeAddress(href);
    if (!address || isUnsafe) return;
    reapplyLink(editor, path, {
      href: address,
      target: isInNewTab ? "_blank" : undefined,
      text: text || address,
    });
    // Comes after the address is stored, since a pending link that the caret leaves without one is
    // taken out.
    end();
  };
  const followKey = (event: KeyboardEvent): void => {
    if (event.key !== "Enter" && event.key !== "Escape") return;
    // The form around the editor is not sent.
    event.preventDefault();
    // Keeps the key from handlers further up as well. Other keys pass through.
    event.stopPropagation();
    if (event.key === "Enter") save();
    else end();
  };
  return (
    <div className="editor-link-form" onKeyDown={followKey}>
      <TextInput
        autoFocus
        aria-label="Address"
        aria-invalid={isUnsafe}
        placeholder="Address"
        inputMode="url"
        autoCapitalize="off"
        value={href}
        onChange={(value) => setHref(value ?? "")}
      />
      <TextInput
        aria-label="Text"
        placeholder="Text"
        value={text}
        onChange={(value) => setText(value ?? "")}
      />
      <label className="editor-link-target">
        <input
          type="checkbox"
          checked={isInNewTab}
          onChange={({ currentTarget }) => setIsInNewTab(currentTarget.checked)}
        />
        Open in a new tab
      </label>
      <Button
        isAppButton
        type="button"
        className="editor-panel-button"
        disabled={!href.trim() || isUnsafe}
        onClick={save}
      >
        Apply
      </Button>
    </div>
  );
}

/**
 * The address is checked again here because it becomes a real anchor; one that is turned down
 * still shows as text but leads nowhere.
 */
const LinkBar = ({ link, path, onEdit }: Readonly<{ link: Link; path: Path; onEdit: () => void }>) => {
  const editor = useSlate();
  return (
    <div className="editor-link-bar">
      <a href={safeAddress(link.href)} target="_blank" rel="noopener noreferrer">
        {link.href ?? "No address"}
      </a>
      <Button
        isAppButton
        type="button"
        className="editor-button"
        icon="pen"
        aria-label="Change the link"
        onClick={onEdit}
      />
      <Button
        isAppButton
        type="button"
        className="editor-button"
        icon="unlink"
        aria-label="Remove the link"
        onClick={() => {
          removeLink(editor, path);
          ReactEditor.focus(editor);
        }}
      />
    </div>
  );
};

function LinkPanel({ link, path }: Readonly<{ link: Link; path: Path }>) {
  const editor = useSlate();
  // Asked only when the panel mounts; afterwards the pen button and the end of the form decide.
  const [isEdited, setIsEdited] = useState(() => isPending(editor, path));
  const elementRef = useBeside(link);
  return (
    <div ref={elementRef} className="editor-panel m-beside" role="dialog" aria-label="Link">
      {isEdited ? (
        <LinkForm link={link} path={path} onEnd={() => setIsEdited(false)} />
      ) : (
        <LinkBar link={link} path={path} onEdit={() => setIsEdited(true)} />
      )}
    </div>
  );
}

/** Shows where the link at the caret leads, and lets its address, target and text be entered. */
export function LinkPopover() {
  const editor = useSlate();
  const entry = getInline(editor);
  if (!entry) return null;
  const [link, path] = entry;
  // The key follows the node, so moving the caret to another link mounts a new panel instead of
  // carrying over the entries typed for the last one.
  return <LinkPanel key={ReactEditor.findKey(editor, link).id} link={link} path={path} />;
}
