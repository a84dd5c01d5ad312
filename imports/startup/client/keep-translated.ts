/** What the browser's translation has put in the place of a text. */
const translations = new WeakMap<Node, HTMLElement>();
const known = new WeakSet<Node>();

const isNewTranslation = (node: Node | null): node is HTMLElement =>
  node instanceof HTMLElement && node.tagName === "FONT" && !known.has(node);

function note(changes: readonly MutationRecord[]): void {
  for (const { removedNodes, addedNodes, previousSibling, nextSibling } of changes)
    for (const text of removedNodes) {
      if (!(text instanceof Text)) continue;
      const translation = [...addedNodes, previousSibling, nextSibling].find(isNewTranslation);
      if (!translation) continue;
      translations.set(text, translation);
      known.add(translation);
    }
}

/**
 * A browser that translates a page puts elements of its own in the place of texts, which the screens go on to change and
 * to take out: the change would not be seen, and what is taken out is not there. Such a text goes back to its place
 * first, and the browser translates it anew.
 */
export function keepTranslated(): void {
  const observer = new MutationObserver(note);
  observer.observe(document.documentElement, { childList: true, subtree: true });
  const putBack = (node: unknown): void => {
    if (!(node instanceof Text)) return;
    note(observer.takeRecords());
    translations.get(node)?.replaceWith(node);
    translations.delete(node);
  };
  const { prototype } = Node;
  for (const name of ["appendChild", "insertBefore", "removeChild"] as const) {
    const value = new Proxy(prototype[name], {
      apply: (act, parent, nodes) => {
        nodes.forEach(putBack);
        return Reflect.apply(act, parent, nodes);
      },
    });
    Object.defineProperty(prototype, name, { value });
  }
  const nodeValue = Object.getOwnPropertyDescriptor(prototype, "nodeValue");
  Object.defineProperty(Text.prototype, "nodeValue", {
    ...nodeValue,
    set(text) {
      putBack(this);
      nodeValue?.set?.call(this, text);
    },
  });
}
