import type NavLink from "korvessa-collections/models/nav-link";
import { DropDown } from "korvessa-ui/components/shared/drop-down";
import { Icon } from "korvessa-ui/components/shared/icon";
import { NavAnchor } from "korvessa-ui/components/shared/nav-anchor";
import { findCurrentLink, iconOf } from "korvessa-ui/components/shared/nav-link";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { selectPathname } from "korvessa-ui/router/select-pathname";
import { useSelector } from "korvessa-vendor/react-redux";

type LinkProps = Readonly<{
  link: NavLink;
  part: string;
  styleName: StyleName;
  isCurrent: boolean;
  isPreview?: boolean | undefined;
  onFollow?: (() => void) | undefined;
}>;

/** A link of a menu; the one under which the reader is says so. */
export const MenuLink = ({ link, part, styleName, isCurrent, isPreview, onFollow }: LinkProps) => (
  <NavAnchor
    {...styleName(part, isCurrent && "m-active")}
    link={link}
    isPreview={isPreview}
    aria-current={isCurrent ? "page" : undefined}
    onClick={onFollow}
    data-cy="nav-name"
  >
    {link.name}
  </NavAnchor>
);

type Props = Readonly<{
  /** The links that the reader may see, in their order. */
  navLinks: readonly NavLink[];
  /** The names of the parts in the sheet of the widget; those of the sub-menus are the same everywhere. */
  parts: Readonly<{ list: string; item: string; link: string }>;
  styleName: StyleName;
  isPreview?: boolean | undefined;
  onFollow?: (() => void) | undefined;
}>;

/** A menu in a row. Links that belong together open below one of them. */
export function NavMenu({ navLinks, parts, styleName, isPreview, onFollow }: Props) {
  const current = findCurrentLink(navLinks, useSelector(selectPathname));
  const linkProps = (link: NavLink) => ({
    link,
    styleName,
    isPreview,
    onFollow,
    isCurrent: link === current,
  });
  const ids = new Set(navLinks.map(({ _id }) => _id));
  const top = navLinks.filter(({ parentId }) => !parentId || !ids.has(parentId));
  return (
    <ul {...styleName(parts.list)}>
      {top.map((link) => {
        if (!link.isParent)
          return (
            <li key={link._id} {...styleName(parts.item)}>
              <MenuLink {...linkProps(link)} part={parts.link} />
            </li>
          );
        const inner = navLinks.filter(({ parentId }) => parentId === link._id);
        return (
          <DropDown
            key={link._id}
            label={
              <>
                {iconOf(link) && <Icon name={iconOf(link)} />}
                <span>{link.name}</span>
                <Icon name="fas fa-caret-down" />
              </>
            }
            parts={{
              around: styleName(parts.item),
              button: styleName(parts.link, current?.parentId === link._id && "m-active"),
              list: styleName("dropdown"),
            }}
          >
            {inner.map((each) => (
              <li key={each._id}>
                <MenuLink {...linkProps(each)} part="dropdownItem" />
              </li>
            ))}
          </DropDown>
        );
      })}
    </ul>
  );
}
