/*
 * Edits a stored text as plain lines with a list of pictures beside them. `read` splits the stored
 * value into both parts, and `write` joins them again for `onChange` and `onBlur`. Typing,
 * attachments and uploads go through `change`, which updates the ref, the state and the form in
 * that order.
 */
import { TextArea } from "korvessa-ui/components/forms/inputs/text-area";
import type { TextAreaProps } from "korvessa-ui/components/forms/inputs/text-area";
import { Attachments } from "korvessa-ui/components/shared/editors/attachments";
import "korvessa-ui/components/shared/editors/editor.css";
import { clsx } from "korvessa-vendor/clsx";
import { useLayoutEffect, useRef, useState } from "korvessa-vendor/react";
import { ImageControl } from "./image-control";
import { deserializeEditorText, readImages, serializeEditorText, serializeImages } from "./text-form";
import type { TextImage } from "./text-form";

type Content = Readonly<{ text: string; images: readonly TextImage[] }>;

export type TextEditorProps = Omit<TextAreaProps, "value"> &
  Readonly<{
    /** The stored form of the text. */
    value?: string | null | undefined;
    /** Whether pictures can be added. */
    enableImageControl?: boolean | undefined;
  }>;

const read = (value: string | null | undefined): Content => ({
  text: deserializeEditorText(value) ?? "",
  images: readImages(value ?? ""),
});

/**
 * Blanks without a picture count as nothing and give null, while a picture alone is enough for a
 * value.
 */
const write = ({ text, images }: Content): string | null =>
  text.trim() === "" && images.length === 0 ? null : serializeEditorText(serializeImages(text, images));

/** Makes a text area as high as its text, up to the height that its sheet allows. */
function useGrowing(text: string) {
  const frameRef = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const area = frameRef.current?.querySelector("textarea");
    if (!area) return;
    // The scroll height is never less than the present height, so without this the area could grow
    // but not shrink.
    area.style.height = "auto";
    // The scroll height leaves out the borders: with 80 to scroll, 42 outside and 40 inside, the
    // height becomes 82.
    area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`;
  }, [text]);
  return frameRef;
}

/** Writes plain text with pictures. It is stored as rich text, in which addresses are links. */
export function TextEditor({
  value,
  onChange,
  onBlur,
  className,
  enableImageControl = true,
  disabled,
  ...rest
}: TextEditorProps) {
  const [content, setContent] = useState(() => read(value));
  const [seen, setSeen] = useState(value);
  // What comes back from the form is what was typed here; anything else is another text.
  if (value !== seen) {
    // Set while rendering: React draws again at once, and then both are equal, so this does not
    // loop.
    setSeen(value);
    // Typed blanks are written as null. When that null comes back it equals what `write` gives, so
    // the blanks stay in the field instead of vanishing under the cursor.
    if ((value || null) !== write(content)) setContent(read(value));
  }
  // An upload can end long after the render that began it. Read from here, the content still has
  // what was typed meanwhile.
  const latestRef = useRef(content);
  const change = (changes: Partial<Content>): void => {
    latestRef.current = { ...latestRef.current, ...changes };
    setContent(latestRef.current);
    onChange?.(write(latestRef.current));
  };
  useLayoutEffect(() => {
    latestRef.current = content;
  }, [content]);
  const frameRef = useGrowing(content.text);
  return (
    <div ref={frameRef} className={clsx("text-editor", className)}>
      <TextArea
        rows={3}
        {...rest}
        disabled={disabled}
        className="text-editor_area"
        value={content.text}
        onChange={(text) => change({ text: text ?? "" })}
        onBlur={() => onBlur?.(write(content))}
      />
      <Attachments
        className="editor-attachments"
        feed={serializeImages("", content.images)}
        onChange={(feed) => change({ images: readImages(feed) })}
      />
      {enableImageControl && !disabled && (
        <ImageControl
          className="text-editor_picture"
          placeRef={frameRef}
          onClick={() => frameRef.current?.querySelector("textarea")?.focus()}
          onImageUploaded={(image) => change({ images: [...latestRef.current.images, image] })}
        />
      )}
    </div>
  );
}
