/*
 * Frames the shared NavMenu as a widget, in a nav element unless another tag is given. Following a
 * link reports this widget's id to the parent, if it asked for that.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { NavMenu } from "korvessa-ui/components/shared/nav-menu";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

type Props = WidgetViewProps<"Navigation"> &
  Readonly<{
    /**
     * Handed on as they are; NavMenu does the arranging.
     */
    navLinks: readonly NavLink[];
    widgetConfigId: string;
    isPreview?: boolean;
    setActiveNavWidgetConfigId?: ((widgetConfigId: string) => void) | undefined;
  }>;

/**
 * Kept outside the component so that NavMenu receives the same object on every render.
 */
const PARTS = { list: "list", item: "item", link: "link" } as const;

/** The menu of a site. */
const Navigation = ({
  navLinks,
  styleName,
  tagName = "nav",
  widgetConfigId,
  isPreview,
  setActiveNavWidgetConfigId,
}: Props) => (
  <WidgetFrame styleName={styleName} tagName={tagName}>
    <NavMenu
      navLinks={navLinks}
      parts={PARTS}
      styleName={styleName}
      isPreview={isPreview}
      onFollow={() => setActiveNavWidgetConfigId?.(widgetConfigId)}
    />
  </WidgetFrame>
);

export default styleNames()(Navigation);
