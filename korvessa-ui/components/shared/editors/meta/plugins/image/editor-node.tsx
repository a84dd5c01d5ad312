/*
 * Renders a picture within the editor and, while the editor lets it be changed and it is not being
 * dragged, a toolbar over it. The buttons do not hold settings of their own: each reads the
 * current value from the node or its parent and writes the opposite back into the document, and
 * the next render shows the result. Only the address being typed, the open link field and the
 * running drag live in component state. The place of a dragged picture goes into the shared map
 * from the helpers, where the plugin's drop handler picks it up.
 */
import Button from "korvessa-ui/components/forms/fields/button";
import TextInput from "korvessa-ui/components/forms/inputs/text";
import { useIsChangeable } from "korvessa-ui/components/shared/editors/meta/editor/in-use";
import { keepSelection } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { ALIGNMENTS } from "korvessa-ui/components/shared/editors/meta/plugins/alignment/helpers";
import { completeAddress } from "korvessa-ui/components/shared/editors/meta/plugins/link/complete-address";
import { safeAddress } from "korvessa-ui/components/shared/editors/meta/plugins/link/html";
import { clsx } from "korvessa-vendor/clsx";
import { useState } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";
import { Transforms } from "korvessa-vendor/slate";
import { ReactEditor, useReadOnly, useSelected, useSlateStatic } from "korvessa-vendor/slate-react";
import type { RenderElementProps } from "korvessa-vendor/slate-react";
import type { Image } from "korvessa-vendor/slate/nodes";
import { dragged, getFlow, setFlow } from "./helpers";
import { IMAGE_CLASS } from "./html";

const SIDES = [
  { side: "left", icon: "arrow-left", label: "Move this to the left (re-click to undo)" },
  { side: "right", icon: "arrow-right", label: "Move this to the right (re-click to undo)" },
] as const;

const PLACES = ["left", "center", "right"] as const;

/**
 * A press on a button must not take the selection from the editor, or the picture would no longer
 * be selected and its tools could go. The address field is the exception: it needs the browser's
 * own handling of the press to get the focus and place its caret.
 */
const keepSelectionUnlessTyping = (event: MouseEvent): void => {
  if (!(event.target instanceof HTMLInputElement)) keepSelection(event);
};

type ToolProps = Readonly<{
  icon: string;
  label: string;
  className?: string;
  isActive?: boolean;
  disabled?: boolean;
  onClick: () => void;
}>;

/**
 * The buttons show nothing but an icon, so the label serves both as the tooltip and as the name
 * read out by screen readers.
 */
const Tool = ({ icon, label, className, isActive = false, disabled, onClick }: ToolProps) => (
  <Button
    isAppButton
    type="button"
    className={clsx("editor-button", className, isActive && "active")}
    icon={icon}
    title={label}
    aria-label={label}
    disabled={disabled}
    onClick={onClick}
  />
);

function ImageTools({ image }: Readonly<{ image: Image }>) {
  const editor = useSlateStatic();
  const [isLinking, setIsLinking] = useState(false);
  // Taken from the node once, when the tools appear. Later changes to the link do not reach the
  // field while they stay mounted.
  const [address, setAddress] = useState(image.link?.href ?? "");
  // Looked up anew at each render, because edits elsewhere shift paths; the handlers below use the
  // one from the latest render.
  const path = ReactEditor.findPath(editor, image);
  // The side belongs to the block wrapped around the picture, not to the picture itself, so it is
  // read from the parent.
  const flow = getFlow(editor, path);
  // Merges into the node, so settings that are not named stay. A value of undefined takes a
  // setting off, which is how the toggles below switch back.
  const set = (data: Partial<Image>): void => Transforms.setNodes<Image>(editor, data, { at: path });
  // Runs on Enter and when the field loses the focus; a second run with the same text writes the
  // same link again. An empty field, or an address that safeAddress turns down, gives undefined
  // and so removes the link, while "/about" is kept as typed. A target the link already had is
  // kept, and a new link gets "_blank".
  const saveLink = (): void => {
    const href = safeAddress(completeAddress(address));
    set({ link: href ? { href, target: image.link?.target ?? "_blank" } : undefined });
    setIsLinking(false);
    ReactEditor.focus(editor);
  };
  const remove = (): void => {
    Transforms.removeNodes(editor, { at: path });
    ReactEditor.focus(editor);
  };
  return (
    <div
      className="editor-panel editor-image-tools"
      role="toolbar"
      aria-label="Picture"
      onMouseDown={keepSelectionUnlessTyping}
    >
      {SIDES.map(({ side, icon, label }) => (
        <Tool
          key={side}
          {...{ icon, label }}
          className={`${side}-flow-button`}
          isActive={flow === side}
          onClick={() => setFlow(editor, path, flow === side ? undefined : side)}
        />
      ))}
      <Tool
        icon="undo"
        label="Reset"
        className="reset-flow-button"
        disabled={!flow}
        onClick={() => setFlow(editor, path, undefined)}
      />
      {!flow &&
        !image.inline &&
        PLACES.map((place) => (
          <Tool
            key={place}
            icon={ALIGNMENTS[place].icon}
            label={ALIGNMENTS[place].label}
            isActive={image.alignment === place}
            onClick={() => set({ alignment: image.alignment === place ? undefined : place })}
          />
        ))}
      <Tool
        icon="compress"
        label="Limit the size"
        isActive={Boolean(image.restrict)}
        onClick={() => set({ restrict: image.restrict ? undefined : true })}
      />
      <Tool
        icon="link"
        label="Link"
        isActive={Boolean(image.link)}
        onClick={() => setIsLinking(!isLinking)}
      />
      <Tool icon="trash-alt" label="Remove" onClick={remove} />
      {isLinking && (
        <TextInput
          autoFocus
          aria-label="Address"
          placeholder="Address"
          value={address}
          onChange={(value) => setAddress(value ?? "")}
          onBlur={saveLink}
          onKeyDown={(event) => {
            // The field is rendered inside the editor's own element, so without this its keys
            // would also reach the editor's key handlers, and Tab or Backspace could change the
            // document.
            event.stopPropagation();
            if (event.key !== "Enter") return;
            // Enter in a text field would otherwise submit the form around the editor.
            event.preventDefault();
            saveLink();
          }}
        />
      )}
    </div>
  );
}

type Props = Omit<RenderElementProps, "element"> & Readonly<{ element: Image }>;

/** A picture in the editor, with what can be done with it while it is selected. */
export function ImageView({ element, attributes, children }: Props) {
  const isSelected = useSelected();
  const isChangeable = useIsChangeable();
  const isReadOnly = useReadOnly();
  const editor = useSlateStatic();
  const [isDragged, setIsDragged] = useState(false);
  const { src, alt = "", alignment, restrict, attachment, inline } = element;
  // An inline picture stands within a line of text, where a div would break the paragraph.
  const Tag = inline ? "span" : "div";
  return (
    <Tag
      {...attributes}
      className={clsx("editor-image", inline && "m-inline", isSelected && "m-selected")}
      hidden={attachment}
      style={{ textAlign: alignmentOf(alignment) }}
    >
      <span contentEditable={false}>
        <img
          src={src}
          alt={alt}
          className={IMAGE_CLASS}
          style={restrict && { maxWidth: "100%", maxHeight: 300 }}
          draggable={!isReadOnly}
          onDragStart={() => {
            // The drop handler moves whatever path it finds here; without an entry it treats the
            // drop as something other than a picture of this editor.
            dragged.set(editor, ReactEditor.findPath(editor, element));
            setIsDragged(true);
          }}
          onDragEnd={() => {
            // The end of a drag follows the drop, and also comes when the picture is let go
            // elsewhere. Clearing the entry then keeps a later drop of something else from moving
            // this picture.
            dragged.delete(editor);
            setIsDragged(false);
          }}
        />
        {/* They would lie on the text where the picture is to go. */}
        {isChangeable && !isDragged && <ImageTools image={element} />}
      </span>
      {children}
    </Tag>
  );
}

/**
 * Narrows a free string from the document to the three known places. "center" passes, while
 * "justify" gives undefined and so sets no style.
 */
const alignmentOf = (alignment: string | undefined) => PLACES.find((place) => place === alignment);
