/*
 * Shows the event's links as the header's main menu. The header passes only widgetConfigId and
 * styleName; the wrappers at the end turn that id into the navLinks that the component draws.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { NavMenu } from "korvessa-ui/components/shared/nav-menu";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withMenu } from "korvessa-ui/composers/with-nav-links-data/with-menu";
import { compose } from "korvessa-ui/util/compose/composer";

/**
 * Names the styles that NavMenu looks up through the header's styleName.
 */
const PARTS = { list: "navigation", item: "navigationItem", link: "navigationLink" } as const;

type Props = Readonly<{ navLinks: readonly NavLink[]; styleName: StyleName }>;

/** The menu in the header. */
const Navigation = ({ navLinks, styleName }: Props) => (
  <nav aria-label="Event">
    <NavMenu navLinks={navLinks} parts={PARTS} styleName={styleName} />
  </nav>
);

export default compose(communityAware({ callerName: "HeaderNavigation" }), withMenu())(Navigation);
