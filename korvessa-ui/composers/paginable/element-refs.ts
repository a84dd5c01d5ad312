import type { ListElement } from "korvessa-ui/composers/paginable/scroller";
import type { Ref } from "korvessa-vendor/react";

export type ElementRef = { current: ListElement | null };

/** Names one element of a list. Without a name it is the one of its type. */
export type ElementName = Readonly<{
  name?: string | undefined;
  /** A second name under which it is found. */
  fallbackName?: string | undefined;
}>;

/**
 * What a view sets as an element's `ref`. A view with a reference of its own calls it with that, and sets what it
 * answers.
 */
export type PaginableRef = {
  (element: ListElement | null): void;
  (inner: Ref<never> | undefined): (element: Element | null) => void;
};

/** The name of the list itself, and of the loaders at its ends. */
export const ROOT = "root";

const isElement = (given: unknown): given is ListElement | null =>
  given === null || given instanceof Element || given === window;

function setRef(ref: Ref<Element> | undefined, element: Element | null): void {
  if (typeof ref === "function") ref(element);
  else if (ref) ref.current = element;
}

/** The elements of a list, by their types and names. */
export class ElementRefs {
  readonly all: Record<string, Record<string, ElementRef>> = {};
  readonly #itemIds = new WeakMap<ElementRef, string>();

  /** The element's reference: the one that is there, else the given one, else a new one. */
  build(
    type: string,
    { name = ROOT, fallbackName, ref }: ElementName & Readonly<{ ref?: ElementRef | undefined }>,
    { force = false }: Readonly<{ force?: boolean }> = {},
  ): ElementRef {
    const ofType = (this.all[type] ??= {});
    const present = ofType[name];
    if (present && !force) return present;
    const next = ref ?? present ?? { current: null };
    ofType[name] = next;
    if (fallbackName) ofType[fallbackName] = next;
    return next;
  }

  get(type: string, { name = ROOT, fallbackName = name }: ElementName = {}): ElementRef | undefined {
    const ofType = this.all[type];
    return ofType?.[name] ?? ofType?.[fallbackName];
  }

  /** The elements of a type that are on the page. */
  *present(
    type: string,
  ): Generator<Readonly<{ name: string; element: Element; itemId: string | undefined }>> {
    for (const [name, ref] of Object.entries(this.all[type] ?? {}))
      if (ref.current instanceof Element && ref.current.isConnected)
        yield { name, element: ref.current, itemId: this.#itemIds.get(ref) };
  }

  #forget(
    type: string,
    { name = ROOT, fallbackName = name }: ElementName,
    element: ListElement | null,
  ): void {
    const ofType = this.all[type] ?? {};
    // Another element may have taken the name meanwhile.
    for (const one of [name, fallbackName]) if (ofType[one]?.current === element) delete ofType[one];
  }

  /** Keeps the reference filled for as long as the element is on the page. */
  dynamic(type: string, names: ElementName, itemId: string | undefined): PaginableRef {
    let attached: ListElement | null = null;
    const attach = (element: ListElement | null): void => {
      if (element) {
        const ref = this.build(type, names);
        ref.current = element;
        if (itemId) this.#itemIds.set(ref, itemId);
      } else this.#forget(type, names, attached);
      attached = element;
    };
    const withInner = (inner: Ref<Element> | undefined) => (element: Element | null) => {
      attach(element);
      setRef(inner, element);
    };
    function paginableRef(element: ListElement | null): void;
    function paginableRef(inner: Ref<Element> | undefined): (element: Element | null) => void;
    function paginableRef(given: ListElement | null | Ref<Element> | undefined) {
      return isElement(given) ? attach(given) : withInner(given);
    }
    return paginableRef;
  }
}
