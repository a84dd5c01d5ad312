import { isIE } from "korvessa-utilities/common/browser";

/*
 * The client is built for browsers that have everything it uses; what one browser alone lacks is added here.
 */

function remove(this: Node): void {
  this.parentNode?.removeChild(this);
}

/** Gives the kinds of nodes that lack it the operation that takes a node out of its parent. */
function addRemove(prototypes: readonly object[]): void {
  for (const prototype of prototypes) {
    if ("remove" in prototype) continue;
    Object.defineProperty(prototype, "remove", { configurable: true, writable: true, value: remove });
  }
}

if (isIE()) addRemove([Element.prototype, CharacterData.prototype, DocumentType.prototype]);

function canParse(address: string | URL, base?: string | URL): boolean {
  try {
    return Boolean(new URL(address, base));
  } catch {
    return false;
  }
}

// Safari 16, the last one for many a telephone.
if (!("canParse" in URL))
  Object.defineProperty(URL, "canParse", { configurable: true, writable: true, value: canParse });
