/*
 * Draws the nodes of a document in the editor: one component for elements, another for runs of
 * text. Both take the props Slate hands to renderers, and `attributes` and `children` have to
 * reach the DOM, since Slate finds its way between nodes and DOM by them. Colours, fonts and
 * alignment of either kind pass through one helper into inline styles. Rules, pictures and tokens
 * go to components of their own.
 */
import { ALIGNMENT_CLASS } from "korvessa-ui/components/shared/editors/meta/plugins/alignment/html";
import { BLOCKQUOTE_CLASS } from "korvessa-ui/components/shared/editors/meta/plugins/blockquote/html";
import { FLOW_CLASS } from "korvessa-ui/components/shared/editors/meta/plugins/flow/html";
import { ImageView } from "korvessa-ui/components/shared/editors/meta/plugins/image/editor-node";
import { LINK_CLASS, safeAddress } from "korvessa-ui/components/shared/editors/meta/plugins/link/html";
import {
  itemClass,
  LIST_CLASSES,
  LIST_TAGS,
} from "korvessa-ui/components/shared/editors/meta/plugins/list/html";
import { MARK_NAMES, MARKS } from "korvessa-ui/components/shared/editors/meta/plugins/marks/constants";
import {
  PARAGRAPH_CLASS,
  PARAGRAPH_CLASSES,
  PARAGRAPH_TAGS,
  SOFT_BREAK_CLASS,
} from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/constants";
import { TABLE_CLASSES } from "korvessa-ui/components/shared/editors/meta/plugins/table/html";
import { THEMATIC_CHANGE_CLASS } from "korvessa-ui/components/shared/editors/meta/plugins/thematic-change/html";
import {
  ComponentTokenView,
  PlainTokenView,
} from "korvessa-ui/components/shared/editors/meta/plugins/token/editor-node";
import { clsx } from "korvessa-vendor/clsx";
import { createElement } from "korvessa-vendor/react";
import type { CSSProperties, ReactNode } from "korvessa-vendor/react";
import { useSelected } from "korvessa-vendor/slate-react";
import type { RenderElementProps, RenderLeafProps } from "korvessa-vendor/slate-react";
import type { Font } from "korvessa-vendor/slate/nodes";

/**
 * A stored alignment is looked up here instead of being passed on: `start`, or none, gives
 * `undefined`, and React then writes no `text-align`.
 */
const ALIGNED: Readonly<Record<string, CSSProperties["textAlign"]>> = {
  left: "left",
  center: "center",
  right: "right",
  justify: "justify",
};

/**
 * Serves elements and leaves alike. Missing fields stay `undefined` and leave no trace, so `{
 * alignment: "right" }` yields `text-align: right` alone.
 */
const styleOf = ({ font, alignment }: Readonly<{ font?: Font; alignment?: string }>): CSSProperties => ({
  color: font?.color,
  fontFamily: font?.family,
  fontSize: font?.size,
  textAlign: ALIGNED[alignment ?? ""],
});

/**
 * A component of its own because `useSelected` is a hook: called in one case of the switch below,
 * it would run conditionally. The element is void, yet `children` must be drawn, as Slate places
 * the selection in the empty text there.
 */
const Rule = ({ attributes, children }: Omit<RenderElementProps, "element">) => (
  <div {...attributes} className={clsx("editor-rule", useSelected() && "m-selected")}>
    <hr contentEditable={false} className={THEMATIC_CHANGE_CLASS} />
    {children}
  </div>
);

/** Draws each node as it will be shown on a page, with the classes by which the sheets of rich text find it. */
export function EditorElement({ element, attributes, children }: RenderElementProps) {
  switch (element.type) {
    case "paragraph": {
      const { subtype, softBreak } = element;
      const Tag = PARAGRAPH_TAGS[subtype];
      const className = clsx(PARAGRAPH_CLASS, PARAGRAPH_CLASSES[subtype], softBreak && SOFT_BREAK_CLASS);
      return (
        <Tag {...attributes} className={className} style={styleOf(element)}>
          {children}
        </Tag>
      );
    }
    case "ordered-list":
    case "unordered-list": {
      const Tag = LIST_TAGS[element.type];
      return (
        <Tag {...attributes} className={LIST_CLASSES[element.type]}>
          {children}
        </Tag>
      );
    }
    case "list-item":
      return (
        <li {...attributes} className={itemClass(element)} style={styleOf(element)}>
          {children}
        </li>
      );
    // The `tbody` stands for no node, so it gets no `attributes`.
    case "table":
      return (
        <table {...attributes} className={TABLE_CLASSES.table}>
          <tbody>{children}</tbody>
        </table>
      );
    case "table-row":
      return (
        <tr {...attributes} className={TABLE_CLASSES["table-row"]}>
          {children}
        </tr>
      );
    case "table-cell":
      return (
        <td {...attributes} className={TABLE_CLASSES["table-cell"]}>
          {children}
        </td>
      );
    case "blockquote":
      return (
        <blockquote {...attributes} className={BLOCKQUOTE_CLASS}>
          {children}
        </blockquote>
      );
    case "flow":
      return (
        <div {...attributes} className={FLOW_CLASS} data-flow={element.flow}>
          {children}
        </div>
      );
    case "alignment":
      return (
        <div {...attributes} className={ALIGNMENT_CLASS} style={styleOf(element)}>
          {children}
        </div>
      );
    case "link":
      return (
        <a {...attributes} className={LINK_CLASS} href={safeAddress(element.href)}>
          {children}
        </a>
      );
    case "thematic-change":
      return <Rule attributes={attributes}>{children}</Rule>;
    case "image":
      return (
        <ImageView attributes={attributes} element={element}>
          {children}
        </ImageView>
      );
    // Whatever is not `PLAIN` is drawn as a component. `createRichEditor` makes tokens of kind
    // `COMPONENT` void, while a plain one keeps text that can be edited.
    case "token":
      return element.kind === "PLAIN" ? (
        <PlainTokenView attributes={attributes} element={element}>
          {children}
        </PlainTokenView>
      ) : (
        <ComponentTokenView attributes={attributes} element={element}>
          {children}
        </ComponentTokenView>
      );
  }
}

/** A run of text within the elements of its marks. */
export function EditorLeaf({ leaf, attributes, children }: RenderLeafProps) {
  let content: ReactNode = children;
  // Each turn wraps what the one before has made, so the first name in `MARK_NAMES` ends up
  // innermost. The order comes from that list and not from the leaf, so runs with the same marks
  // nest alike.
  for (const mark of MARK_NAMES) if (leaf[mark]) content = createElement(MARKS[mark].tag, {}, content);
  // The background is added here because `styleOf` leaves it out: it colours a run of text, not a
  // whole block. Without a font there is no style.
  const style = leaf.font && { ...styleOf({ font: leaf.font }), backgroundColor: leaf.font.backgroundColor };
  return (
    <span {...attributes} style={style}>
      {content}
    </span>
  );
}
