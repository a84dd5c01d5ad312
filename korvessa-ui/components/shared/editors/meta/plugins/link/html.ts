import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import type { LinkData } from "korvessa-vendor/slate/nodes";

export const LINK = "link";
export const LINK_CLASS = "editor-link";

/** Browsers read over blanks and control characters in the name of a scheme. */
const IGNORED = /[\u0000-\u0020\u007f-\u00a0]/g;

/** An address that would run a script, or show a page of its own making, is none. */
export const safeAddress = (address: string | null | undefined): string | undefined =>
  address && !/^(?:javascript|vbscript|data):/i.test(address.replace(IGNORED, "")) ? address : undefined;

export const readLink = (element: Element): LinkData =>
  compact({
    href: safeAddress(element.getAttribute("href")),
    target: element.getAttribute("target") ?? undefined,
  });

export const linkRule: Rule = {
  htmlSerialize(node, children) {
    if (node.type !== LINK) return undefined;
    return writeElement("a", { class: LINK_CLASS, href: node.href, target: node.target }, ...children);
  },
  htmlDeserialize: (element, next) =>
    element.localName === "a"
      ? { type: LINK, ...readLink(element), children: next(element.childNodes) }
      : undefined,
};
