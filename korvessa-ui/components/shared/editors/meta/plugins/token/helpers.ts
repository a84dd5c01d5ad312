/*
 * Inserts, changes, recognizes and removes tokens. A plain token is a wrapper around its bracketed
 * text, which stays in the document; a component carries options and is put beside the outer
 * block. transformTokens is what makes nodes of written tokens and text of broken ones, so code
 * that changes a plain token must keep its subtype and its text in step.
 */
import {
  closest,
  insertBeside,
  isOfType,
  outerBlock,
} from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { insertBlock } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/helpers";
import { Editor, Node, Path, Range, Text, Transforms } from "korvessa-vendor/slate";
import type { NodeEntry } from "korvessa-vendor/slate";
import type { Token, TokenOptions } from "korvessa-vendor/slate/nodes";
import {
  createComponentToken,
  createPlainToken,
  findTokens,
  getTypeFromSubtype,
  optionNames,
  TOKEN,
  TOKEN_BRACKETS,
  withDefaults,
} from "./tokens";

const isToken = isOfType(TOKEN);
const isParagraph = isOfType("paragraph");

/** The token at the selection. */
export const getToken = (editor: Editor): NodeEntry<Token> | undefined => closest(editor, TOKEN);

/**
 * Takes the caret out of a token, so that a new one does not land inside it. Behind a component
 * that is a block insertBlock is called for the following path; in the other cases the next
 * sibling must exist, as Editor.start looks it up.
 */
function leaveToken(editor: Editor): void {
  const token = getToken(editor);
  if (!token) return;
  const [node, path] = token;
  if (node.kind === "COMPONENT" && !node.inline) insertBlock(editor, Path.next(path));
  else Transforms.select(editor, Editor.start(editor, Path.next(path)));
}

/** Puts a token at the selection. Selected text becomes the content of a component. */
export function insertToken(editor: Editor, subtype: string, options: TokenOptions = {}): void {
  Editor.withoutNormalizing(editor, () => {
    const { selection } = editor;
    const isPlain = getTypeFromSubtype(subtype) === "PLAIN";
    // The text has to be read before the deletion below. A plain token replaces it, a component
    // takes it over.
    const content = selection ? Editor.string(editor, selection) : "";
    if (selection && Range.isExpanded(selection)) Editor.deleteFragment(editor);
    if (isPlain) {
      leaveToken(editor);
      Transforms.insertNodes(editor, createPlainToken(subtype));
      return;
    }
    // Selected text wins over a content in the options. An empty text spreads nothing, so a given
    // content then stays.
    const token = createComponentToken(
      subtype,
      withDefaults(subtype, { ...options, ...(content && { content }) }),
    );
    // The selection is read again, since the deletion may have moved it. Without a selection the
    // last block of the document serves as the place.
    const path = editor.selection?.focus.path;
    const at = insertBeside(editor, token, path ? outerBlock(editor, path) : [editor.children.length - 1]);
    Transforms.select(editor, Editor.start(editor, at));
  });
}

/** Makes the token at a place another one, or gives it other options. */
export function updateToken(editor: Editor, at: Path, subtype: string, options: TokenOptions = {}): void {
  const token = Node.get(editor, at);
  if (!isToken(token)) return;
  const kind = getTypeFromSubtype(subtype);
  // Another kind has another shape, so a new token is inserted and the old one removed. The
  // insertion happens at the selection, not at the given path.
  if (kind !== token.kind) {
    // The insertion may shift the old token; the ref follows it and gives null if it is gone by
    // then.
    const ref = Editor.pathRef(editor, at);
    insertToken(editor, subtype, options);
    const old = ref.unref();
    if (old) Transforms.removeNodes(editor, { at: old });
    return;
  }
  if (kind === "PLAIN") {
    const text = `${TOKEN_BRACKETS.LEFT}${subtype}${TOKEN_BRACKETS.RIGHT}`;
    // Both changes belong in one batch. Were the normalizer to run between them, the text would
    // not match the subtype and transformTokens would unwrap the token.
    Editor.withoutNormalizing(editor, () => {
      Transforms.setNodes<Token>(editor, { subtype }, { at });
      Transforms.insertText(editor, text, { at: Editor.range(editor, at) });
    });
    return;
  }
  // Within a subtype the present options are the base, so a single changed one leaves the others
  // alone. A new subtype begins with its own defaults.
  const current =
    token.kind === "COMPONENT" && subtype === token.subtype ? token.options : withDefaults(subtype, {});
  const known = optionNames(subtype);
  // Given options win over the base: { href: "/a" } with { href: "/b" } becomes { href: "/b" }
  // where href is known. Names that the subtype does not know are dropped.
  const next = Object.entries({ ...current, ...options }).filter(([name]) => known.includes(name));
  Transforms.setNodes<Token>(editor, { subtype, options: Object.fromEntries(next) }, { at });
}

/**
 * Makes tokens of what is written as one, and text of a token whose text is no longer that of a token. Answers whether
 * something has changed.
 */
export function transformTokens(editor: Editor, [node, path]: NodeEntry): boolean {
  if (isToken(node) && node.kind === "PLAIN") {
    const text = Node.string(node);
    // One letter typed into the token breaks this equality; then the wrapper goes and the text
    // stays.
    if (text === `${TOKEN_BRACKETS.LEFT}${node.subtype}${TOKEN_BRACKETS.RIGHT}`) return false;
    Transforms.unwrapNodes(editor, { at: path });
    return true;
  }
  // Text inside a token is left out, or the text of a plain token would be found and wrapped again
  // and again.
  if (!Text.isText(node) || Editor.above(editor, { at: path, match: isToken, voids: true })) return false;
  // One match is handled per call. The change makes Slate visit the new nodes, and so a further
  // token in the text gets its turn.
  const found = findTokens(node.text)[0];
  if (!found) return false;
  const at = { anchor: { path, offset: found.start }, focus: { path, offset: found.end } };
  const { token } = found;
  if (token.kind === "PLAIN") {
    // The split cuts the text at both ends of the range, so just the token is wrapped and the
    // words beside it stay outside.
    Transforms.wrapNodes(editor, { ...token, children: [] }, { at, split: true });
    return true;
  }
  Editor.withoutNormalizing(editor, () => replaceByBlock(editor, at, token));
  return true;
}

/** Puts a block where a text stands that says it; what is written next follows the block. */
function replaceByBlock(editor: Editor, at: Range, block: Token): void {
  const { selection } = editor;
  // Asked before the deletion, while the range still covers the text. A caret elsewhere is not to
  // be moved.
  const isWriter = selection !== null && Range.includes(at, selection.focus);
  const outer = outerBlock(editor, at.anchor.path);
  const isText = isParagraph(Node.get(editor, outer));
  Transforms.delete(editor, { at });
  // The anchor is the start of the deleted text and still holds. If "ab" and "cd" stood around it
  // in paragraph [0], the anchor is at offset 2 of "abcd": the paragraph is split, the block goes
  // to [1] and "cd" to [2]. If nothing else stood there, the block takes [0] and the empty
  // paragraph follows it.
  const isAtStart = isText && Editor.isStart(editor, at.anchor, outer);
  const isAtEnd = !isText || Editor.isEnd(editor, at.anchor, outer);
  if (!isAtStart && !isAtEnd) Transforms.splitNodes(editor, { at: at.anchor });
  const place = isAtStart ? outer : Path.next(outer);
  Transforms.insertNodes(editor, block, { at: place });
  if (!isWriter) return;
  const next = Path.next(place);
  // At the end of the document nothing follows the block, so insertBlock has to provide the place
  // to write on.
  if (Node.has(editor, next)) Transforms.select(editor, Editor.start(editor, next));
  else insertBlock(editor, next, { spare: true });
}

/** The token right before the caret. */
function tokenBefore(editor: Editor): NodeEntry<Token> | undefined {
  const { selection } = editor;
  if (!selection || Range.isExpanded(selection)) return undefined;
  const { path, offset } = selection.anchor;
  const around = getToken(editor);
  // Inside a token only its very end counts; further in, the ordinary deletion does its work.
  if (around) return Editor.isEnd(editor, selection.anchor, around[1]) ? around : undefined;
  // The caret may also stand at the start of the text behind a token: at [0, 2] with offset 0 the
  // node at [0, 1] is looked at.
  if (offset > 0 || !Path.hasPrevious(path)) return undefined;
  const before = Path.previous(path);
  const node = Node.get(editor, before);
  return isToken(node) ? [node, before] : undefined;
}

/** Removes a text token right before the caret as a whole: a piece of it would be sent as it stands. */
export function deleteToken(editor: Editor): boolean {
  const token = tokenBefore(editor);
  // This also covers the case of no token. A component is left to the ordinary deletion.
  if (token?.[0].kind !== "PLAIN") return false;
  Transforms.removeNodes(editor, { at: token[1] });
  return true;
}
