import { closest, isCollapsed, isOfType } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import { HistoryEditor } from "korvessa-vendor/slate-history";
import type { NodeEntry, PathRef } from "korvessa-vendor/slate";
import type { Link, LinkData } from "korvessa-vendor/slate/nodes";
import { LINK, safeAddress } from "./html";

const isLink = isOfType(LINK);

/** The link at the selection. */
export const getInline = (editor: Editor): NodeEntry<Link> | undefined => closest(editor, LINK);

/** The links of each editor whose address is still to be entered: one in each block that was selected. */
const pending = new WeakMap<Editor, readonly PathRef[]>();

const pendingPaths = (editor: Editor): Path[] =>
  (pending.get(editor) ?? []).flatMap(({ current }) => (current ? [current] : []));

/** Whoever turns to something else without having entered an address leaves no link. */
export function endPendingLink(editor: Editor): void {
  const paths = pendingPaths(editor);
  for (const ref of pending.get(editor) ?? []) ref.unref();
  pending.delete(editor);
  // The last one goes first: so the places of the others hold.
  for (const path of paths.toReversed()) {
    const link = Node.has(editor, path) ? Node.get(editor, path) : editor;
    if (isLink(link) && !link.href) HistoryEditor.withMerging(editor, () => removeLink(editor, path));
  }
}

/** Whether this is a link whose address is still to be entered. */
export const isPending = (editor: Editor, path: Path): boolean =>
  pendingPaths(editor).some((pendingPath) => Path.equals(pendingPath, path));

/** Ends a link without an address when the caret has left it. */
export function watchPendingLink(editor: Editor): void {
  const { onChange } = editor;
  editor.onChange = (options) => {
    const link = editor.selection && getInline(editor);
    if (pending.has(editor) && editor.selection && !(link && isPending(editor, link[1])))
      endPendingLink(editor);
    onChange(options);
  };
}

/** Makes the selected text a link, or puts in one whose text is still to be entered. */
export function applyLink(
  editor: Editor,
  data: LinkData & Readonly<{ text?: string; textMode?: true }> = {},
): void {
  const { text, ...link } = data;
  const isNew = isCollapsed(editor);
  endPendingLink(editor);
  let made: PathRef[] = [];
  Editor.withoutNormalizing(editor, () => {
    if (isNew || text) {
      const marks = Editor.marks(editor) ?? {};
      if (!isNew) Editor.deleteFragment(editor);
      const children = [{ ...marks, text: text || " " }];
      Transforms.insertNodes(editor, { type: LINK, ...compact(link), children }, { select: true });
      return;
    }
    Transforms.unwrapNodes(editor, { match: isLink, split: true });
    Transforms.wrapNodes(editor, { type: LINK, ...compact(link), children: [] }, { split: true });
    const links = [...Editor.nodes(editor, { match: isLink })];
    made = links.map(([, path]) => Editor.pathRef(editor, path));
    Transforms.collapse(editor, { edge: "end" });
  });
  const last = getInline(editor);
  if (last && made.length === 0) made = [Editor.pathRef(editor, last[1])];
  if (!link.href) pending.set(editor, made);
}

type Entered = LinkData & Readonly<{ text?: string }>;

/** Gives a link its address, target and text, and those that were made with it the address too. */
export function reapplyLink(editor: Editor, at: Path, entered: Entered): void {
  if (!isPending(editor, at)) return enterLink(editor, at, entered);
  const { text: _, ...data } = entered;
  // Making a link and entering its address is one step for who takes it back.
  HistoryEditor.withMerging(editor, () => {
    for (const path of pendingPaths(editor)) enterLink(editor, path, Path.equals(path, at) ? entered : data);
  });
}

function enterLink(editor: Editor, at: Path, { href, target, text }: Entered): void {
  Editor.withoutNormalizing(editor, () => {
    const data = { href: safeAddress(href), target: target || undefined, textMode: undefined };
    Transforms.setNodes<Link>(editor, data, { at });
    if (text === undefined || text === Editor.string(editor, at)) return;
    const [first] = Editor.first(editor, at);
    const marks = "text" in first ? first : {};
    Transforms.insertNodes(editor, { ...marks, text }, { at: [...at, 0] });
    for (
      let rest = Editor.node(editor, at)[0];
      isLink(rest) && rest.children.length > 1;
      [rest] = Editor.node(editor, at)
    )
      Transforms.removeNodes(editor, { at: [...at, 1] });
  });
}

/** The text of a link stays when the link goes. One that never had a text of its own goes with it. */
export function removeLink(editor: Editor, at: Path): void {
  const [link] = Editor.node(editor, at);
  if (isLink(link) && link.textMode) Transforms.removeNodes(editor, { at });
  else Transforms.unwrapNodes(editor, { at });
}

/** What the button and the shortcut do: a link where there is none, else none. */
export function markStrategy(editor: Editor): void {
  const link = getInline(editor);
  if (link) removeLink(editor, link[1]);
  else applyLink(editor, isCollapsed(editor) ? { textMode: true } : {});
}
