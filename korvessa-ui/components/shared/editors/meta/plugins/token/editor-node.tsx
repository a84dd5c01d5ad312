/*
 * Draws the two kinds of token: a plain one as a span around its text, a component as a plate with
 * its name, its content and, where changes are allowed, a field for each option. What is typed
 * into a field goes through updateToken into the document and comes back as the options of the
 * element.
 */
import TextInput from "korvessa-ui/components/forms/inputs/text";
import { useIsChangeable } from "korvessa-ui/components/shared/editors/meta/editor/in-use";
import { clsx } from "korvessa-vendor/clsx";
import { ReactEditor, useSelected, useSlateStatic } from "korvessa-vendor/slate-react";
import type { RenderElementProps } from "korvessa-vendor/slate-react";
import type { ComponentToken, PlainToken } from "korvessa-vendor/slate/nodes";
import { updateToken } from "./helpers";
import { optionNames } from "./tokens";

/**
 * Narrows the element to one kind of token, as the props of Slate allow any element.
 */
type Props<Element> = Omit<RenderElementProps, "element"> & Readonly<{ element: Element }>;

export const PlainTokenView = ({ attributes, children }: Props<PlainToken>) => (
  <span {...attributes} className="token-node token-plain-node" spellCheck={false}>
    {children}
  </span>
);

/** "p-auth-link-button" as words. */
const nameInWords = (name: string): string => name.replace(/^p-/, "").replaceAll("-", " ");

/**
 * The content comes first, then the options known for the subtype, then others that the token
 * already has. The set drops repeated names, so each has one field and one React key.
 */
function TokenOptions({ token }: Readonly<{ token: ComponentToken }>) {
  // This hook does not render again on changes of the editor; new values arrive with the token.
  const editor = useSlateStatic();
  // Its text is what most people come to change.
  const names = [...new Set(["content", ...optionNames(token.subtype), ...Object.keys(token.options)])];
  return (
    <div className="editor-panel editor-token-options" role="group" aria-label="Options">
      {names.map((name) => (
        <label key={name}>
          <span>{name === "content" ? "Text" : name}</span>
          <TextInput
            value={token.options[name] ?? ""}
            onChange={(value) =>
              updateToken(editor, ReactEditor.findPath(editor, token), token.subtype, { [name]: value ?? "" })
            }
            onKeyDown={(event) => {
              // Keys pressed in a field must not reach the handlers around it, which would take
              // them as meant for the document. Enter also loses its default, as it could submit a
              // form.
              event.stopPropagation();
              if (event.key === "Enter") event.preventDefault();
            }}
          />
        </label>
      ))}
    </div>
  );
}

/** What the system puts in, as a plate with its name. While it is selected, its options can be changed. */
export function ComponentTokenView({ element, attributes, children }: Props<ComponentToken>) {
  const isSelected = useSelected();
  const isChangeable = useIsChangeable();
  const Tag = element.inline ? "span" : "div";
  // The attributes and the children have to be rendered, as Slate finds its nodes in the page by
  // them. Just the plate itself is closed to the caret.
  return (
    <Tag {...attributes} className={clsx("token-node token-component-node", isSelected && "m-selected")}>
      <span contentEditable={false}>
        <small>{nameInWords(element.subtype)}</small> {element.options.content}
        {isChangeable && <TokenOptions token={element} />}
      </span>
      {children}
    </Tag>
  );
}
