import { communityAware } from "korvessa-ui/composers/community-aware";
import type { Community } from "korvessa-ui/contexts/community";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { transformUrlForCaching } from "korvessa-utilities/common/offline";
import { useEffect } from "korvessa-vendor/react";

type CustomFont = Readonly<{ name?: string | null; filename?: string | null; url?: string | null }>;

const CLASS_NAME = "custom-font";

/** A text between single quotes in a style sheet: no character of it can end the text. */
const quoted = (text: string): string =>
  `'${text.replace(/[^\w .:/?=&%~+,-]/g, (character) => `\\${character.codePointAt(0)?.toString(16)} `)}'`;

/** Lets style settings name a font that the community's administrators have uploaded. */
export function DOMInjectCustomFont({ name, filename, url }: CustomFont): void {
  const family = name || (filename ?? "").replace(/\..*$/s, "");
  const style = document.createElement("style");
  style.className = CLASS_NAME;
  style.type = "text/css";
  const source = quoted(transformUrlForCaching(url ?? ""));
  style.textContent = `@font-face { font-family: ${quoted(family)}; src: url(${source}); }`;
  document.head.append(style);
}

export function DOMClearCustomFonts(): void {
  for (const style of document.querySelectorAll(`style.${CLASS_NAME}`)) style.remove();
}

const withFonts = adds("loadCustomFonts", ({ community }: Readonly<{ community: Community }>) => {
  const { customFonts } = community;
  const fonts = JSON.stringify(customFonts ?? []);
  useEffect(() => {
    const list: readonly CustomFont[] = JSON.parse(fonts);
    list.forEach(DOMInjectCustomFont);
    return DOMClearCustomFonts;
  }, [fonts]);
  return {};
});

/** Loads the community's own fonts for as long as the view is there. */
export const loadCustomFonts = () => compose(communityAware({ callerName: "LoadCustomFonts " }), withFonts);
