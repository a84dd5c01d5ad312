import { Image } from "korvessa-ui/components/image/image";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { pathOfItem } from "korvessa-ui/components/widgets/path-of-item";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { memberOf, membersOf, textOf } from "korvessa-utilities/common/operation";
import {
  CTA_TYPES,
  GENERIC_LIST_DEFAULT_LAYOUT_TYPE,
  GRAPHIC_TYPES,
} from "korvessa-utilities/constants/widgets";
import type { ReactNode } from "korvessa-vendor/react";

type ItemProps = Readonly<{ item: unknown; path: string | undefined; styleName: StyleName }>;

function Graphic({ item, styleName }: Omit<ItemProps, "path">) {
  const imageUrl = textOf(item, "imageUrl");
  if (textOf(item, "graphicType") === GRAPHIC_TYPES.IMAGE)
    return imageUrl ? (
      <Image {...styleName("itemImage")} src={imageUrl} alt={textOf(item, "imageName") ?? ""} />
    ) : null;
  const icon = textOf(item, "iconType");
  return icon ? <i {...styleName("itemIcon", "far", icon, textOf(item, "iconSize"))} aria-hidden /> : null;
}

function Item({ item, path, styleName }: ItemProps) {
  const [heading, text] = [textOf(item, "heading"), textOf(item, "text")];
  const ctaType = textOf(item, "ctaType") ?? CTA_TYPES.NONE;
  const link = (content: ReactNode, part: ReturnType<StyleName>) => (
    <ConfiguredLink of={item} to={path} part={part} newTab="ctaTargetBlank" outside="ctaNativeTargetExternal">
      {content}
    </ConfiguredLink>
  );
  const graphic = <Graphic item={item} styleName={styleName} />;
  return (
    <li>
      {memberOf(item, "ctaWrapGraphic") === true && path
        ? link(graphic, styleName("itemImageLink"))
        : graphic}
      <div {...styleName("itemContent")}>
        {heading && <RenderHtml as="h3" {...styleName("itemHeading")} html={heading} />}
        {text && <RenderHtml {...styleName("itemText")} html={text} />}
        {ctaType !== CTA_TYPES.NONE &&
          link(textOf(item, "ctaText") || "Call to action", styleName("itemCta", ctaType))}
      </div>
    </li>
  );
}

/** Items with a graphic, a heading, a text and a way to go on. */
const GenericList = ({ styleName, tagName, style, widgetConfig }: WidgetViewProps) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <ul
      {...styleName(
        "list",
        `m-${textOf(widgetConfig, "layoutType") ?? GENERIC_LIST_DEFAULT_LAYOUT_TYPE}`,
        textOf(widgetConfig, "itemsPerRow"),
      )}
    >
      {membersOf(widgetConfig, "items").map((item) => (
        <Item
          key={textOf(item, "_id")}
          item={item}
          path={pathOfItem(item, "ctaRoute")}
          styleName={styleName}
        />
      ))}
    </ul>
  </WidgetFrame>
);

export default styleNames()(GenericList);
