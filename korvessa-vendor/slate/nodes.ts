/** What the documents of the rich-text editor are made of. The library's own types rest on these. */

export type Font = Readonly<{ color?: string; family?: string; size?: string }>;
export type FontMark = Font & Readonly<{ backgroundColor?: string }>;

export type MarkName = "bold" | "italic" | "underline" | "strikethrough" | "subscript" | "superscript";

/** A run of text. Its marks are written in the order in which they were set, the first one innermost. */
export type TextRun = { text: string; font?: FontMark } & { [Name in MarkName]?: true };

export type Subtype = "normal" | "heading1" | "heading2" | "heading3" | "heading4";

type Node<Type extends string, Data = unknown> = { type: Type; children: RichNode[] } & Data;

/** Pictures and component tokens stand between blocks, or within the text of one. */
type Placed = { inline?: true };

export type Paragraph = Node<
  "paragraph",
  {
    subtype: Subtype;
    alignment?: string;
    font?: Font;
    softBreak?: true;
    /** The editor has put it behind a last picture; it is stored when something stands in it. */
    spare?: true;
  }
>;
export type List = Node<"ordered-list" | "unordered-list">;
/** What holds for the whole item, so that its bullet or number looks like its text. */
export type ListItem = Node<
  "list-item",
  { alignment?: string; font?: Font; subtype?: Subtype } & { [Name in MarkName]?: true }
>;
export type TablePart = Node<"table" | "table-row" | "table-cell">;
export type Blockquote = Node<"blockquote">;
export type Flow = Node<"flow", { flow: string }>;
export type AlignedBlock = Node<"alignment", { alignment?: string }>;
export type ThematicChange = Node<"thematic-change">;
export type LinkData = Readonly<{ href?: string; target?: string }>;
export type Link = Node<"link", { href?: string; target?: string; textMode?: true }>;
export type ImageData = {
  src?: string;
  alt?: string;
  alignment?: string;
  restrict?: true;
  link?: LinkData;
  attachment?: true;
  /** The number of an attachment, else the element's own id. */
  id?: number | string;
};
export type Image = Node<"image", ImageData & Placed>;
export type TokenOptions = Readonly<Record<string, string>>;
export type PlainToken = Node<"token", { kind: "PLAIN"; subtype: string }>;
export type ComponentToken = Node<
  "token",
  { kind: "COMPONENT"; subtype: string; options: TokenOptions } & Placed
>;
export type Token = PlainToken | ComponentToken;

export type RichElement =
  | Paragraph
  | List
  | ListItem
  | TablePart
  | Blockquote
  | Flow
  | AlignedBlock
  | ThematicChange
  | Link
  | Image
  | Token;

export type RichNode = RichElement | TextRun;
