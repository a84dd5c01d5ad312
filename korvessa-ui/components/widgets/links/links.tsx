import type { Collections } from "korvessa-platform/collection/registry";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { textOf } from "korvessa-utilities/common/operation";

type Props = WidgetViewProps & Readonly<{ links: readonly Collections["links"]["record"][] }>;

/** A list of links. */
const Links = ({ links, styleName, tagName, style }: Props) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <ul {...styleName("links")}>
      {links.map((link) => (
        <li key={link._id} {...styleName("listItem")}>
          <ConfiguredLink of={link} to={textOf(link, "url")} part={styleName("link")}>
            <span {...styleName("linkName")}>{textOf(link, "name")}</span>
          </ConfiguredLink>
        </li>
      ))}
    </ul>
  </WidgetFrame>
);

export default styleNames()(Links);
