import {
  PARAGRAPH_CLASS,
  PARAGRAPH_CLASSES,
  PARAGRAPH_TAGS,
} from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/constants";
import { TABLE_CLASSES } from "korvessa-ui/components/shared/editors/meta/plugins/table/html";
import { getTypeFromSubtype } from "korvessa-ui/components/shared/editors/meta/plugins/token/tokens";
import type { Subtype } from "korvessa-vendor/slate/nodes";
import { MJML_BLOCK_WRAPPER } from "./build-html-serializer";
import { writeElement } from "./markup";
import { parseRichText } from "./parse";

type ParagraphOptions = Readonly<{ paragraph?: Subtype | undefined }>;

/** A paragraph around HTML, which is taken as it is. */
export const wrapInParagraph = (html: string, { paragraph = "normal" }: ParagraphOptions = {}): string =>
  writeElement(
    PARAGRAPH_TAGS[paragraph],
    { class: `${PARAGRAPH_CLASS} ${PARAGRAPH_CLASSES[paragraph]}`, "data-subtype": paragraph },
    html,
  );

/** A table with one cell around HTML, which is taken as it is. */
export const wrapInTable = (html: string): string =>
  writeElement(
    "table",
    { class: TABLE_CLASSES.table },
    writeElement(
      "tr",
      { class: TABLE_CLASSES["table-row"] },
      writeElement("td", { class: TABLE_CLASSES["table-cell"] }, html),
    ),
  );

/** The blocks of a text, without what e-mail markup wraps around them. */
const blocksOf = (html: string): Element[] =>
  [...parseRichText(html).children].flatMap((element) =>
    element.localName === MJML_BLOCK_WRAPPER ? [...element.children] : element,
  );

const isOurs = ({ className, localName }: Element): boolean =>
  /-node(?:\s|$)/.test(className) || getTypeFromSubtype(localName) === "COMPONENT";

/** Elements that our editors write without a class, and e-mail markup. */
const BARE = /^(?:a|br|img|mj-.+)$/;

/** Whether something else than our editors has written a text, or some of its blocks. */
export const isForeign = (html: string): boolean =>
  blocksOf(html).some((block) => !isOurs(block) && !BARE.test(block.localName));

/**
 * Makes of plain text, and of markup that something else has written, a text that the editor can open: one paragraph, or
 * one cell of a table where the editor holds a table.
 */
export function ensureValidFormat(
  value: string | null | undefined,
  { paragraph }: ParagraphOptions = {},
  { hasTableControl = false }: Readonly<{ hasTableControl?: boolean }> = {},
): string {
  const html = value ?? "";
  const blocks = html === "" ? [] : blocksOf(html);
  if (hasTableControl)
    return blocks.some(({ localName }) => localName === "table") ? html : wrapInTable(html);
  const isValid = blocks.length > 0 && (html.includes(PARAGRAPH_CLASS) || blocks.every(isOurs));
  return isValid ? html : wrapInParagraph(html, { paragraph });
}
