/*
 * Draws an icon, a heading, a text and any children where there is nothing to list. The same
 * component is wrapped in one of two ways, chosen once when the module loads: with its own style
 * sheet on the admin site, with a default `styleName` elsewhere.
 */
import { emptyState as emptyStateStyles } from "korvessa-styles/styles/shared/empty-state";
import { adminStylesOverrides } from "korvessa-styles/styles/shared/admin-overrides";
import { Icon } from "korvessa-ui/components/shared/icon";
import { withStyleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Texts = PropsWithChildren<
  Readonly<{
    /**
     * Added behind the fixed class names of the icon, so it replaces "fal fa-inbox" and not those.
     */
    icon?: string;
    /**
     * The default stands in only for undefined; an empty string draws an empty heading. To have
     * none, `showTitle` must be false.
     */
    title?: string;
    /**
     * Without it, or when it is empty, no paragraph is drawn.
     */
    text?: string;
    showIcon?: boolean;
    showTitle?: boolean;
    className?: string;
  }>
>;

/** Stands in the place of a list that is empty. */
export function EmptyStateComponent({
  icon = "fal fa-inbox",
  title = "No data",
  text,
  showIcon = true,
  showTitle = true,
  className,
  styleName,
  children,
}: Texts & Readonly<{ styleName: StyleName }>) {
  return (
    <div {...styleName("emptyState", "is-empty", className)}>
      {showIcon && <Icon name={`emptyState_heading_icon is-empty_icon ${icon}`} />}
      {showTitle && (
        <h3 className="emptyState_heading is-empty_heading" data-cy="is-empty-heading">
          {title}
        </h3>
      )}
      {text && <p className="emptyState_text is-empty_text">{text}</p>}
      {children}
    </div>
  );
}

/** Within a widget its sheet styles the block. The admin site's own screens have none. */
export const EmptyState = isAdmin
  ? withJssStyles({ name: "EmptyStateStyles", styles: emptyStateStyles(adminStylesOverrides) })(
      EmptyStateComponent,
    )
  : withStyleNameDefault(EmptyStateComponent);

/**
 * The wrapped component, the same as the named `EmptyState`; `EmptyStateComponent` needs a
 * `styleName` from its caller.
 */
export default EmptyState;
