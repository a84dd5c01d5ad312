/** What a translation has changed among the children of an element, since the screens last did. */
const translations = new WeakMap<Node, MutationRecord[]>();
/** Where texts were that a translation has taken out. */
const places = new WeakMap<Node, Node>();

/** React notes on each text that it will change whose it is. What is being written is no translation. */
const isOfScreen = (node: Node, { target }: MutationRecord): boolean =>
  node instanceof Text &&
  Object.keys(node).length > 0 &&
  !(target instanceof Element && target.closest('[contenteditable="true"]'));

function note(changes: readonly MutationRecord[]): void {
  for (const change of changes)
    for (const node of change.removedNodes)
      if (isOfScreen(node, change)) {
        places.set(node, change.target);
        if (!translations.has(change.target)) translations.set(change.target, []);
      }
  for (const change of changes) translations.get(change.target)?.push(change);
}

function childrenBefore(parent: Node, changes: readonly MutationRecord[]): readonly Node[] {
  let children: Node[] = [...parent.childNodes];
  for (const { addedNodes, removedNodes, nextSibling } of changes.toReversed()) {
    const added = new Set(addedNodes);
    children = children.filter((node) => !added.has(node));
    const next = children.findIndex((node) => node === nextSibling);
    children.splice(next === -1 ? children.length : next, 0, ...removedNodes);
  }
  return children;
}

/**
 * A browser that translates a page puts nodes of its own in the place of texts, which the screens go on to change and to
 * take out: the change would not be seen, and what is taken out is not there. Chrome puts an element for each text, Safari
 * takes all texts of a paragraph out and puts others in. So an element has its own texts again before the screens change
 * it, and the browser translates them anew.
 */
export function keepTranslated(): void {
  const observer = new MutationObserver(note);
  observer.observe(document.documentElement, { childList: true, subtree: true });
  const putBack = (parent: Node): void => {
    note(observer.takeRecords());
    const changes = translations.get(parent);
    if (!changes) return;
    translations.delete(parent);
    const children = childrenBefore(parent, changes);
    for (const node of [...parent.childNodes]) if (!children.includes(node)) parent.removeChild(node);
    // What is in its place stays there, such as a field in which somebody writes.
    let next = parent.firstChild;
    for (const node of children)
      if (node === next) next = next.nextSibling;
      else parent.insertBefore(node, next);
  };

  const { prototype } = Node;
  for (const name of ["appendChild", "insertBefore", "removeChild"] as const) {
    const value = new Proxy(prototype[name], {
      apply: (act, parent: Node, nodes) => {
        putBack(parent);
        const result: unknown = Reflect.apply(act, parent, nodes);
        observer.takeRecords();
        return result;
      },
    });
    Object.defineProperty(prototype, name, { value });
  }
  const nodeValue = Object.getOwnPropertyDescriptor(prototype, "nodeValue");
  Object.defineProperty(Text.prototype, "nodeValue", {
    ...nodeValue,
    set(this: Text, text) {
      note(observer.takeRecords());
      const place = places.get(this);
      if (place) putBack(place);
      nodeValue?.set?.call(this, text);
    },
  });
}
