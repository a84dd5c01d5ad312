import { compileSheet } from "korvessa-styles/sheets/compile";
import type { SheetDefinition } from "korvessa-styles/sheets/definition";

type SheetOptions = Readonly<{
  /** Begins the generated classes, so that sheets from different places can live in one page. */
  classPrefix?: string;
  /** Ends them. Sheets with the same name in turn give their parts the same classes. */
  name: string;
  /** Of the page's style element. */
  attributes?: Readonly<Record<string, string>>;
}>;

/** What a part's name may bring into a class. */
const identifierOf = (part: string): string => part.replace(/[^\w-]/g, "");

/** A style sheet that can be put into the page, or sent along with it as text. */
export class Sheet {
  readonly text: string;
  readonly classes: Readonly<Record<string, string>>;
  readonly #attributes: Readonly<Record<string, string>>;
  #element: HTMLStyleElement | undefined;

  constructor(definition: SheetDefinition, { classPrefix = "", name, attributes = {} }: SheetOptions) {
    const { text, classes } = compileSheet(
      definition,
      (part) => `${classPrefix}${identifierOf(part)}-${name}`,
    );
    this.text = text;
    this.classes = classes;
    this.#attributes = attributes;
  }

  /** Puts the sheet at the end of the page's head, or in the place of an older one: the order decides which rules win. */
  attach(inPlaceOf?: Element | null): void {
    if (this.#element?.isConnected) return;
    this.#element ??= this.#createElement();
    if (inPlaceOf) inPlaceOf.replaceWith(this.#element);
    else document.head.append(this.#element);
  }

  #createElement(): HTMLStyleElement {
    const element = document.createElement("style");
    for (const [name, value] of Object.entries(this.#attributes)) element.setAttribute(name, value);
    element.textContent = this.text;
    return element;
  }

  detach(): void {
    this.#element?.remove();
  }
}
