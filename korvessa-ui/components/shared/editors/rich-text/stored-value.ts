import { withLastParagraph } from "korvessa-ui/components/shared/editors/meta/editor/last-paragraph";
import {
  ensureValidFormat,
  isForeign,
} from "korvessa-ui/components/shared/editors/meta/serializers/ensure-valid-format";
import type { Serializer } from "korvessa-ui/components/shared/editors/meta/serializers/build-html-serializer";
import { PARTLY_FOREIGN } from "korvessa-ui/components/shared/editors/meta/serializers/foreign";
import type { RichNode, Subtype } from "korvessa-vendor/slate/nodes";

const TAG = /<(\/?)([a-z][^\s/>]*)(?:[^>"']|"[^"]*"|'[^']*')*>/gi;
const VOID = /^(?:br|hr|img)$/i;

/** The elements at the top of a text, each as it is written and with the blanks before it. */
function splitBlocks(html: string): string[] {
  const blocks: string[] = [];
  let depth = 0;
  let start = 0;
  for (const { 0: tag, 1: slash, 2: name = "", index } of html.matchAll(TAG)) {
    if (!VOID.test(name)) depth += slash ? -1 : 1;
    if (depth > 0) continue;
    const end = index + tag.length;
    blocks.push(html.slice(start, end));
    start = end;
  }
  return blocks;
}

const isVisible = (node: RichNode): boolean => {
  if ("text" in node) return node.text.trim() !== "";
  return /^(?:image|token|thematic-change)$/.test(node.type) || node.children.some(isVisible);
};

/** The editor's own last paragraph, as long as nobody has written into it. */
const isSpare = (node: RichNode): boolean => "spare" in node && node.spare === true && !isVisible(node);

const withoutSpare = (nodes: readonly RichNode[]): RichNode[] =>
  nodes.filter((node, index) => index < nodes.length - 1 || !isSpare(node));

type Options = Readonly<{
  serializer: Serializer;
  paragraph?: Subtype | undefined;
  hasTableControl: boolean;
  withTokens: boolean;
}>;

/**
 * Turns stored values into the nodes of one editor, and these into values. Blocks that nobody has touched are written as
 * they stood, whatever the editor would have written itself.
 */
export class StoredValue {
  readonly #written = new WeakMap<RichNode, string>();
  #opened: Readonly<{ value: string | null; nodes: readonly RichNode[] }> = { value: null, nodes: [] };

  constructor(private readonly options: Options) {}

  read(value: string | null | undefined): RichNode[] {
    const read = this.#read(value);
    // In an editor of tables the whole document is one.
    const nodes = this.options.hasTableControl ? read : withLastParagraph(read);
    this.#opened = { value: value || null, nodes: withoutSpare(nodes) };
    return nodes;
  }

  #read(value: string | null | undefined): RichNode[] {
    const { serializer, paragraph, hasTableControl, withTokens } = this.options;
    const given = value ?? "";
    const html = ensureValidFormat(given, { paragraph }, { hasTableControl });
    const nodes = serializer.deserialize(html, {
      withTokens,
      ...(isForeign(given) && { further: PARTLY_FOREIGN }),
    });
    const blocks = splitBlocks(html);
    if (blocks.length === nodes.length) nodes.forEach((node, index) => this.#keep(node, blocks[index] ?? ""));
    return nodes;
  }

  /** A value, or null when there is nothing to be seen. A text that was only looked at is the value that it was. */
  write(all: readonly RichNode[]): string | null {
    const nodes = withoutSpare(all);
    const { value, nodes: opened } = this.#opened;
    if (nodes.length === opened.length && nodes.every((node, index) => node === opened[index])) return value;
    return nodes.some(isVisible) ? nodes.map((node) => this.#write(node)).join("") : null;
  }

  #write(node: RichNode): string {
    const written = this.#written.get(node) ?? this.options.serializer.serialize([node]);
    this.#written.set(node, written);
    return written;
  }

  /** A block keeps its text only when that is really its own: it reads as the same block. */
  #keep(node: RichNode, block: string): void {
    const { serializer, withTokens } = this.options;
    const own = serializer.serialize([node]);
    if (own === block || own === serializer.serialize(serializer.deserialize(block, { withTokens })))
      this.#written.set(node, block);
  }
}
