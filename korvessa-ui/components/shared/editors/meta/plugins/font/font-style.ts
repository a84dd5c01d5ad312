import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { Font } from "korvessa-vendor/slate/nodes";

/** The properties of a style by which a block or a run of text keeps its font. */
export const writeFont = (font: Font | undefined): Record<string, string | undefined> => ({
  color: font?.color,
  "font-family": font?.family,
  "font-size": font?.size,
});

export function readFont(style: Partial<Record<string, string>>): Font | undefined {
  const font = compact({ color: style.color, family: style["font-family"], size: style["font-size"] });
  return Object.keys(font).length > 0 ? font : undefined;
}
