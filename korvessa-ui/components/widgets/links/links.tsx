/*
 * Draws the given link records as a list in a widget frame, in the order in which they come. The
 * records, not the widget's configuration, hold the address, the name and the way of opening.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/**
 * The _id of a record is the key of its list item, so it must be unique within the list. An empty
 * array still gives a frame with an empty list.
 */
type Props = WidgetViewProps<"Links"> & Readonly<{ links: readonly Collections["links"]["record"][] }>;

/** A list of links. */
const Links = ({ links, styleName, tagName, style }: Props) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <ul {...styleName("links")}>
      {links.map((link) => (
        <li key={link._id} {...styleName("listItem")}>
          <ConfiguredLink
            to={link.url}
            part={styleName("link")}
            newTab={link.targetBlank}
            outside={link.nativeTargetExternal}
          >
            <span {...styleName("linkName")}>{link.name}</span>
          </ConfiguredLink>
        </li>
      ))}
    </ul>
  </WidgetFrame>
);

export default styleNames()(Links);
