import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { AppLinkProps } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";

/** How a page draws its controls: as buttons in its header, or as plain entries of a menu. */
export type ControlLooks = Readonly<{
  styleName: StyleName;
  className?: string | undefined;
  /** The part of the page's sheet that says how a button looks. */
  buttonStyleName?: string | undefined;
  buttonClassName?: string | undefined;
  excludeButtonIcon?: boolean | undefined;
  excludeButtonStyles?: boolean | undefined;
}>;

type Props = ControlLooks &
  Pick<AppLinkProps, "to" | "onClick" | "enableLink" | "tooltip" | "children" | "data-cy"> &
  Readonly<{ icon: string }>;

/** A control of a page: an icon and a text. */
export const ControlLink = ({
  styleName,
  className,
  buttonStyleName = "button",
  buttonClassName,
  excludeButtonIcon = false,
  excludeButtonStyles = false,
  icon,
  children,
  ...link
}: Props) => (
  <AppLink
    {...(excludeButtonStyles
      ? styleName(null, className)
      : styleName(buttonStyleName, buttonClassName, className))}
    {...link}
  >
    {!excludeButtonIcon && <Icon name={icon} />}
    <span>{children}</span>
  </AppLink>
);
