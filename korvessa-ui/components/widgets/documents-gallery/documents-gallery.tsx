/*
 * Lists files to download, each with a picture or icon, a heading, a text and a button, whichever
 * of these it has. DocumentsGallery lays out the list from the widget's settings and makes an Item
 * of each entry; Item wraps its parts in links to the file and leaves the choice of picture to
 * Graphic. What an entry leaves unset falls back to a default on the way.
 */
import type { DocumentOf } from "korvessa-platform/schema/schema";
import type { DocumentsGalleryItemSchema } from "korvessa-schema/models/widget-configs/documents-gallery";
import { Image } from "korvessa-ui/components/image/image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { getIconClassNameForMimeType } from "korvessa-ui/util/class-names";
import {
  convertFilestackUrlToDownloadLink,
  convertFilestackUrlToPreviewLink,
} from "korvessa-utilities/common/file";
import {
  CTA_TYPES,
  GENERIC_LIST_DEFAULT_LAYOUT_TYPE,
  GRAPHIC_TYPES,
} from "korvessa-utilities/constants/widgets";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";
import type { ReactNode } from "korvessa-vendor/react";

type ItemProps = Readonly<{ item: DocumentOf<typeof DocumentsGalleryItemSchema>; styleName: StyleName }>;

function Graphic({ item, styleName }: ItemProps) {
  // An item that has no type yet is treated as one with a preview.
  const type = item.graphicType ?? GRAPHIC_TYPES.THUMBNAIL_PREVIEW;
  const { url, mimetype } = item;
  // False for the other types, which go straight on to the icon. For a PDF whose preview link is
  // the same as its url, the test below fails and an icon stands in; a PNG in the same position
  // passes, since it can be shown as it is.
  const preview =
    type === GRAPHIC_TYPES.THUMBNAIL_PREVIEW && convertFilestackUrlToPreviewLink({ url, mimetype });
  // Only the file service makes pictures of documents: from elsewhere comes the document itself.
  if (preview && (preview !== url || mimetype?.startsWith("image/")))
    return <Image {...styleName("itemImage")} src={preview} alt="" />;
  // The organisers' icon counts only where the type is ICON. A preview that could not be made gets
  // the icon of its MIME type, even if iconType is set.
  const chosen = type === GRAPHIC_TYPES.ICON ? item.iconType : undefined;
  const icon = chosen ? ["far", chosen] : getIconClassNameForMimeType(mimetype);
  return <i {...styleName("itemIcon", icon, item.iconSize)} aria-hidden />;
}

/** A document with what is said of it. Each part of it is the way to the file. */
function Item({ item, styleName }: ItemProps) {
  const { url, filename, heading, text } = item;
  // Unset means no button. Any type other than NONE gives one, which reads "Download File" when
  // ctaText is missing or empty.
  const ctaType = item.ctaType ?? CTA_TYPES.NONE;
  // Wraps one part of the entry in its own link, or returns it bare when there is no url, so that
  // no dead link comes about. Only the graphic passes styles for the link; the other parts carry
  // theirs on the content. Without a filename, download is an empty string, which still asks for a
  // download but leaves the name to the browser.
  const toFile = (content: ReactNode, part = {}) =>
    url ? (
      <AppLink
        {...part}
        to={convertFilestackUrlToDownloadLink({ url, filename })}
        download={filename ?? ""}
        cordovaTarget={CORDOVA_BROWSER_TARGETS.EXTERNAL}
      >
        {content}
      </AppLink>
    ) : (
      content
    );
  return (
    <li>
      {toFile(<Graphic item={item} styleName={styleName} />, styleName("itemImageLink"))}
      <div {...styleName("itemContent")}>
        {heading &&
          toFile(<RenderHtml as="h3" {...styleName("itemHeading")} html={heading} disableClickHandlers />)}
        {text && toFile(<RenderHtml {...styleName("itemText")} html={text} disableClickHandlers />)}
        {ctaType !== CTA_TYPES.NONE &&
          toFile(<span {...styleName("itemCta", "button")}>{item.ctaText || "Download File"}</span>)}
      </div>
    </li>
  );
}

/** Documents to be downloaded. */
const DocumentsGallery = ({
  styleName,
  tagName,
  style,
  widgetConfig,
}: WidgetViewProps<"DocumentsGallery">) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <ul
      {...styleName(
        "documentsGallery",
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

export default styleNames()(DocumentsGallery);
