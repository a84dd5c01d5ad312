import type NavLink from "korvessa-collections/models/nav-link";

/** Where a link of a menu leads: to the address of its page, or to the one that somebody has written. */
export const getRouteFromNavLink = (navLink: Pick<NavLink, "getPath">): string | undefined =>
  navLink.getPath();

const NO_ICON = "no icon";

/** The icon's classes; nothing where somebody has chosen to have none. */
export const iconOf = ({ icon }: Pick<NavLink, "icon">): string | undefined =>
  icon && icon.toLowerCase() !== NO_ICON ? icon : undefined;

const isWithin = (pathname: string, path: string): boolean =>
  pathname === path || (path !== "/" && pathname.startsWith(`${path}/`));

/** The link under which the reader is: of several that fit, the one that leads nearest. */
export function findCurrentLink<Link extends Pick<NavLink, "getPath">>(
  links: readonly Link[],
  pathname: string,
): Link | undefined {
  let current: Link | undefined;
  let length = 0;
  for (const link of links) {
    const path = getRouteFromNavLink(link);
    if (!path || path.length <= length || !isWithin(pathname, path)) continue;
    current = link;
    ({ length } = path);
  }
  return current;
}
