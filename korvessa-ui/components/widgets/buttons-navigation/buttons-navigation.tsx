/*
 * Draws the site's links as large buttons, arranged in rows. rowsOf sorts the links, leaves out
 * the group parents and puts the children of one group in the same row; the rows are then
 * flattened into one list, where the width of each item recreates them. The looks shared by all
 * buttons become class names from the configuration, while lookOf adds a link's own colour and
 * picture. A measured minimum height is applied only where the configuration asks for it.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { Image } from "korvessa-ui/components/image/image";
import { Icon } from "korvessa-ui/components/shared/icon";
import { NavAnchor } from "korvessa-ui/components/shared/nav-anchor";
import { iconOf } from "korvessa-ui/components/shared/nav-link";
import { rowsOf } from "korvessa-ui/components/widgets/buttons-navigation/rows";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import { ADMIN_BAR_SIZE, ADMIN_PREVIEW_SIZE, HEADER_SIZE, SizesContext } from "korvessa-ui/contexts/sizes";
import { useViewport } from "korvessa-ui/hooks/use-viewport";
import { compose } from "korvessa-ui/util/compose/composer";
import { getContrast } from "korvessa-utilities/common/color";
import {
  BUTTON_NAVIGATION_DECORATION_TYPES as DECORATIONS,
  BUTTON_NAVIGATION_GRAPHIC_SIZE_TYPES as SIZES,
  BUTTON_NAVIGATION_LAYOUT_TYPES as LAYOUTS,
  BUTTON_NAVIGATION_SHAPE_TYPES as SHAPES,
} from "korvessa-utilities/constants/widgets";
import { createElement, useContext } from "korvessa-vendor/react";
import type { CSSProperties } from "korvessa-vendor/react";

type Props = WidgetViewProps<"ButtonsNavigation"> &
  Readonly<{
    navLinks: readonly NavLink[];
    isPreview: boolean;
    isAdminAndPreview: boolean;
    setActiveNavWidgetConfigId?: ((widgetConfigId: string) => void) | undefined;
  }>;

/** As high as what the header leaves of the screen, where that is asked for. */
function useFullHeight(isAdminAndPreview: boolean): number {
  const { getHeightSizeById } = useContext(SizesContext);
  const { height: viewport } = useViewport();
  // A part that has not been measured, or a context without the function, counts as no height at
  // all.
  const heightOf = (id: string): number => getHeightSizeById?.(id) ?? 0;
  // In the admin's preview the page has only the preview area to fill, so that height stands in
  // for the window's.
  const all = isAdminAndPreview ? heightOf(ADMIN_PREVIEW_SIZE) : (viewport ?? 0);
  // With a window of 900, a header of 80 and an admin bar of 40 this gives 780. Where the bars are
  // higher than the whole, or the whole is still unknown, the result is 0 rather than a negative
  // height.
  return Math.max(0, all - heightOf(HEADER_SIZE) - heightOf(ADMIN_BAR_SIZE));
}

type Look = CSSProperties & Readonly<{ "--button-ink"?: string | undefined }>;

/** Opaque, as colour pickers write them. */
const COLOUR = /^#([\da-f]{3}|[\da-f]{6})$/i;

/** What a button has of its own beside the looks of all. */
function lookOf(link: NavLink): Look {
  // The ink is worked out only for a colour of three or six hex digits. Something like rgb(0, 0,
  // 0) still becomes the background, but leaves --button-ink unset, so the style sheet decides the
  // text colour.
  const { backgroundColor } = link;
  const picture = link.backgroundImage()?.url;
  return {
    ...(backgroundColor && {
      backgroundColor,
      ...(COLOUR.test(backgroundColor) && { "--button-ink": getContrast(backgroundColor) }),
    }),
    ...(picture && { backgroundImage: `url(${JSON.stringify(picture)})` }),
  };
}

/** Large buttons that lead to the pages of a site. */
function ButtonsNavigation(props: Props) {
  const { tagName = "section", navLinks, styleName, widgetConfig, style } = props;
  const { isPreview, isAdminAndPreview, setActiveNavWidgetConfigId } = props;
  // Called whether or not the height is used, because a hook must not depend on a condition;
  // isFixed decides later if the number reaches the list.
  const height = useFullHeight(isAdminAndPreview);
  const isFixed = widgetConfig.enableHeightFix;
  const classes = [
    widgetConfig.buttonShape ?? SHAPES.CUSTOM,
    widgetConfig.layoutType ?? LAYOUTS.CENTER,
    widgetConfig.graphicSize ?? SIZES.ORIGINAL,
    widgetConfig.graphicDecoration ?? DECORATIONS.NONE,
  ];
  // Each item takes an equal share of its row: a link by itself gets 100%, and each of four in one
  // group gets 25%. Since a row's shares add up to the full width, the next row can begin on a new
  // line without an element around each row.
  const items = rowsOf(navLinks).flatMap((row) =>
    row.map((link) => {
      const icon = iconOf(link);
      const image = link.image()?.url;
      return (
        <li key={link._id} {...styleName("item")} style={{ width: `${100 / row.length}%` }}>
          <NavAnchor
            link={link}
            className={["nav-button nav-full-agenda", ...classes, !(image && icon) && "m-no-graphic"]
              .filter(Boolean)
              .join(" ")}
            style={lookOf(link)}
            isPreview={isPreview}
            onClick={() => setActiveNavWidgetConfigId?.(widgetConfig._id)}
          >
            {icon && (
              <span className="nav-icon">
                <Icon name={icon} />
              </span>
            )}
            {image && (
              <span className="nav-img">
                <Image src={image} />
              </span>
            )}
            <span className="nav-name" data-cy="nav-name">
              {link.name}
            </span>
          </NavAnchor>
        </li>
      );
    }),
  );
  // The element's name is only known at run time. Written as JSX, a lower-case tagName would be
  // taken literally as the name of an element.
  return createElement(
    tagName,
    { ...styleName("section"), style },
    <ul {...styleName("list")} style={isFixed ? { minHeight: height } : undefined}>
      {items}
    </ul>,
  );
}

export default compose(withAppContext, styleNames())(ButtonsNavigation);
