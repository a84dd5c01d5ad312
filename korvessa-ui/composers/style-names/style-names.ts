import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { adds } from "korvessa-ui/util/compose/composer";
import { getPageClassnames, getWidgetClassnames } from "korvessa-utilities/common/classnames";
import { LAYOUT_KIND } from "korvessa-utilities/constants/widgets";
import { clsx } from "korvessa-vendor/clsx";
import type { ClassValue } from "korvessa-vendor/clsx";
import { useMemo } from "korvessa-vendor/react";

/** Gives the properties of the element that a view draws as one of its parts; without a part, those of the classes. */
export type StyleName = (part?: string | null, ...classNames: readonly ClassValue[]) => PartProps;

type Named<Name extends string> = Readonly<{ [Key in Name]?: string | null | undefined }>;

type Needed = Readonly<{
  css?: ((part: string, classNames: readonly ClassValue[]) => PartProps | undefined) | undefined;
  widgetConfig?: Named<"widgetType" | "widgetName"> | null | undefined;
  page?: Named<"systemPageType" | "name"> | null | undefined;
}>;

/** The classes by which the sheets of a community find a widget, and on its layout those of the page. */
function classesOfSection({ widgetConfig, page }: Needed): readonly string[] {
  if (!widgetConfig) return [];
  const isLayout = LAYOUT_KIND.includes(widgetConfig.widgetType ?? "");
  return [...(isLayout && page ? [getPageClassnames(page)] : []), getWidgetClassnames(widgetConfig)];
}

/**
 * Adds the function by which a view names its parts. It is the same function until the view's sheet, or the place of the
 * widget, changes.
 */
export const styleNames = () =>
  adds("styleNames", ({ css, ...owner }: Needed): Readonly<{ styleName: StyleName }> => {
    const ofSection = classesOfSection(owner).join("\n");
    const styleName = useMemo(
      (): StyleName =>
        (part, ...classNames) => {
          if (!part) return { className: clsx(classNames) };
          const all =
            part === "section" && ofSection ? [...ofSection.split("\n"), ...classNames] : classNames;
          return css ? (css(part, all) ?? {}) : { className: clsx(all) };
        },
      [css, ofSection],
    );
    return { styleName };
  });

export default styleNames;
