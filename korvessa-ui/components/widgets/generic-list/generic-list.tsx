/*
 * Draws configured items as a list, each with an image or icon, optional texts and an optional
 * call to action. GenericList sets the layout classes and passes its styleName down, so that the
 * parts of an item are styled as parts of this widget. Item decides what is a link, and Graphic
 * decides what kind of picture is shown.
 */
import type { DocumentOf } from "korvessa-platform/schema/schema";
import type { ListItemSchema } from "korvessa-schema/models/widget-configs/generic-list";
import { Image } from "korvessa-ui/components/image/image";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { pathOf } from "korvessa-ui/components/widgets/path-of";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import {
  CTA_TYPES,
  GENERIC_LIST_DEFAULT_LAYOUT_TYPE,
  GRAPHIC_TYPES,
} from "korvessa-utilities/constants/widgets";
import type { ReactNode } from "korvessa-vendor/react";

/**
 * Derived from the schema, so a field added to or removed from it changes this type as well.
 */
type ListItem = DocumentOf<typeof ListItemSchema>;

type ItemProps = Readonly<{ item: ListItem; styleName: StyleName }>;

function Graphic({ item, styleName }: ItemProps) {
  const { imageUrl, iconType } = item;
  // An item of the image type without an address shows nothing; it does not fall back to its icon.
  // Any other type, a missing one included, is treated as an icon.
  if (item.graphicType === GRAPHIC_TYPES.IMAGE)
    return imageUrl ? <Image {...styleName("itemImage")} src={imageUrl} alt={item.imageName ?? ""} /> : null;
  // The icon is hidden from screen readers, as it has no text of its own.
  return iconType ? <i {...styleName("itemIcon", "far", iconType, item.iconSize)} aria-hidden /> : null;
}

function Item({ item, styleName }: ItemProps) {
  const { heading, text } = item;
  const path = pathOf(item.ctaRoute);
  // A missing type counts as NONE, so such an item has no button.
  const ctaType = item.ctaType ?? CTA_TYPES.NONE;
  // Takes the finished style props, because the graphic and the button are different parts but
  // share the target and the way it opens.
  const link = (content: ReactNode, part: ReturnType<StyleName>) => (
    <ConfiguredLink to={path} part={part} newTab={item.ctaTargetBlank} outside={item.ctaNativeTargetExternal}>
      {content}
    </ConfiguredLink>
  );
  // This is an element even when Graphic draws nothing, so it can't serve as a test for whether
  // there is a picture. The link around it needs both ctaWrapGraphic and a path, while the button
  // depends on the type alone.
  const graphic = <Graphic item={item} styleName={styleName} />;
  return (
    <li>
      {item.ctaWrapGraphic && path ? link(graphic, styleName("itemImageLink")) : graphic}
      <div {...styleName("itemContent")}>
        {heading && <RenderHtml as="h3" {...styleName("itemHeading")} html={heading} />}
        {text && <RenderHtml {...styleName("itemText")} html={text} />}
        {ctaType !== CTA_TYPES.NONE && link(item.ctaText || "Call to action", styleName("itemCta", ctaType))}
      </div>
    </li>
  );
}

/** Items with a graphic, a heading, a text and a way to go on. */
const GenericList = ({ styleName, tagName, style, widgetConfig }: WidgetViewProps<"GenericList">) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <ul
      {...styleName(
        "list",
        `m-${widgetConfig.layoutType ?? GENERIC_LIST_DEFAULT_LAYOUT_TYPE}`,
        widgetConfig.itemsPerRow,
      )}
    >
      {widgetConfig.items?.map((item) => (
        <Item key={item._id} item={item} styleName={styleName} />
      ))}
    </ul>
  </WidgetFrame>
);

export default styleNames()(GenericList);
