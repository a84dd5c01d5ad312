/*
 * Writes a component as an element named after its subtype and a plain token as the bare text it
 * holds. Just components are read back here, as a plain token arrives as ordinary text.
 */
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { escapeText, writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import { createComponentToken, getTypeFromSubtype, optionNames, TOKEN } from "./tokens";

/** HTML reads the names of attributes in small letters; the options have their own. */
function optionNamed(token: string, attribute: string): string {
  return optionNames(token).find((name) => name.toLowerCase() === attribute) ?? attribute;
}

export const tokenRule: Rule = {
  htmlSerialize(node, children) {
    if (node.type !== TOKEN) return undefined;
    if (node.kind === "PLAIN") return children.join("");
    // The content becomes escaped text within the element; the other options become attributes.
    const { content = "", ...attributes } = node.options;
    return writeElement(node.subtype, attributes, escapeText(content));
  },
  htmlDeserialize(element) {
    const { localName, attributes } = element;
    if (getTypeFromSubtype(localName) !== "COMPONENT") return undefined;
    const options = [...attributes].map(({ name, value }) => [optionNamed(localName, name), value]);
    // Just the first child is read. The content is set last, so it wins over an attribute of that
    // name.
    const content = element.firstChild?.textContent ?? "";
    return createComponentToken(localName, { ...Object.fromEntries(options), content });
  },
};
