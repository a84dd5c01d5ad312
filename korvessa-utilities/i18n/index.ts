import { widgets } from "korvessa-utilities/i18n/widgets";

/** Texts under nested keys; a text's id is the path of its keys, joined with dots. */
export type Texts = { readonly [key: string]: string | Texts };

const texts = new Map<string, string>();

export function addTexts(catalogue: Texts, path = ""): void {
  for (const [key, text] of Object.entries(catalogue)) {
    if (typeof text === "string") texts.set(path + key, text);
    else addTexts(text, `${path}${key}.`);
  }
}

addTexts({ widgets });

/** The text with this id in the language of the user interface; an id without a text stands for itself. */
export default function translate(id: string): string {
  return texts.get(id) ?? id;
}
