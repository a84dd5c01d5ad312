/*
 * Draws the site's links as one flat list of small buttons, in the order in which they are given.
 * Links that are parents of a group are left out, while their children appear like any other link.
 * A click also reports this widget's id through setActiveNavWidgetConfigId, where the caller has
 * supplied it.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { Image } from "korvessa-ui/components/image/image";
import { Icon } from "korvessa-ui/components/shared/icon";
import { NavAnchor } from "korvessa-ui/components/shared/nav-anchor";
import { iconOf } from "korvessa-ui/components/shared/nav-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

type Props = WidgetViewProps<"ButtonBarNav"> &
  Readonly<{
    navLinks: readonly NavLink[];
    /**
     * Handed back unchanged on a click, so that the caller can tell which navigation widget was
     * used.
     */
    widgetConfigId: string;
    isPreview: boolean;
    setActiveNavWidgetConfigId?: ((widgetConfigId: string) => void) | undefined;
  }>;

/** A bar of small buttons that lead to the pages of a site. */
const ButtonBarNav = ({
  navLinks,
  styleName,
  tagName,
  style,
  widgetConfigId,
  isPreview,
  setActiveNavWidgetConfigId,
}: Props) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <ul className="nav-list">
      {navLinks
        .filter(({ isParent }) => !isParent)
        .map((link) => {
          // The address is put through JSON.stringify below to give it quotes: /a (1).png becomes
          // url("/a (1).png"). Unquoted, the space and the brackets would make the CSS value
          // invalid and the background would be lost.
          const background = link.backgroundImage()?.url;
          const image = link.image()?.url;
          return (
            <li key={link._id}>
              <NavAnchor
                link={link}
                className="nav-button"
                title={link.name}
                style={background ? { backgroundImage: `url(${JSON.stringify(background)})` } : undefined}
                isPreview={isPreview}
                onClick={() => setActiveNavWidgetConfigId?.(widgetConfigId)}
              >
                {iconOf(link) && <Icon name={`nav-icon ${iconOf(link)}`} />}
                {image && <Image className="nav-img" src={image} />}
                <span className="nav-name" data-cy="nav-name-bottom">
                  {link.name}
                </span>
              </NavAnchor>
            </li>
          );
        })}
    </ul>
  </WidgetFrame>
);

export default styleNames()(ButtonBarNav);
