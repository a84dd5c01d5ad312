/*
 * Renders the notification centre: a link to the settings above the tabs that hold the lists. It
 * also counts each opening, and passes on to the tabs whether it can be seen.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { countOpening } from "korvessa-ui/components/widgets/notifications/count-clicks";
import { NotificationsTabs } from "korvessa-ui/components/widgets/notifications/tabs";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";
import { createElement, useEffect } from "korvessa-vendor/react";

type Props = Readonly<{
  styleName: StyleName;
  tagName?: string | undefined;
  overflowScroll?: boolean | undefined;
  /** The list is on the screen, and what it shows is read. */
  isVisible?: boolean | undefined;
}>;

/** A member's notification centre. */
export const NotificationsWidget = ({
  styleName,
  tagName = "section",
  overflowScroll,
  isVisible = true,
}: Props) => {
  // Runs after the first render and whenever `isVisible` changes. A centre that is mounted hidden
  // is counted only once it is shown, and again each time it reappears.
  useEffect(() => {
    if (isVisible) countOpening();
  }, [isVisible]);
  // The outer tag is chosen by the caller as a string, so the element is created by a call instead
  // of JSX.
  return createElement(
    tagName,
    styleName("notificationsSection"),
    <div {...styleName("notificationsContainer")}>
      <AppLink
        tabIndex={0}
        title="Edit notification settings"
        className="notifications-settings"
        to={CONFIGS.NOTIFICATION_SETTINGS.route}
      >
        <Icon name="far fa-cog" data-cy="notifications-settings" />
      </AppLink>
      <NotificationsTabs {...{ styleName, overflowScroll, isVisible }} />
    </div>,
  );
};

/**
 * The default export gets `styleName` from the composer; whoever uses the named one has to pass
 * it.
 */
export default styleNames()(NotificationsWidget);
