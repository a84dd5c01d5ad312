/*
 * Draws a way to the page of a person or an organisation, as an `AppLink` or, on request, as a
 * plain block. Both share one path, built from `type` and `recipientId`. With `clickable`, `open`
 * takes over the click and navigates by itself; without it the `AppLink` still follows `to`, while
 * the block does nothing.
 */
import type { CardButtonProps } from "korvessa-ui/components/shared/cards/buttons/button";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";
import { Fragment } from "korvessa-vendor/react";
import type { KeyboardEvent, MouseEvent } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = CardButtonProps &
  Readonly<{
    appRouter: Pick<AppRouter, "push" | "url">;
    recipientId: string;
    type?: keyof typeof WANT_TO_MEET_TYPE;
    /**
     * Read by `open` alone, so it has no effect unless `clickable` is set.
     */
    stopPropagation?: boolean;
    /** Without it a block only shows what is in it. */
    clickable?: boolean;
    /** Names the window in which the page opens. */
    linkTarget?: string | undefined;
    /**
     * In a block the caller's `onClick` runs through `open`, and so needs `clickable`; an
     * `AppLink` gets it either way.
     */
    renderWithDiv?: boolean;
    /** Whether the block is a link for those who use the keyboard or a screen reader too. */
    isTabStop?: boolean;
  }>;

/**
 * Browsers turn Enter into a click on a real link but not on a `div`. The click made here passes
 * through the same `onClick` as one from a mouse.
 */
const followByEnter = ({ key, currentTarget }: KeyboardEvent<HTMLElement>): void => {
  if (key === "Enter") currentTarget.click();
};

/** Leads to the page of a person or an organisation. */
export function ViewProfileButton({
  Wrapper = Fragment,
  appRouter,
  recipientId,
  type = WANT_TO_MEET_TYPE.PERSON,
  stopPropagation = false,
  clickable = false,
  linkTarget,
  renderWithDiv = false,
  isTabStop = false,
  onClick,
  children = <FormattedMessage id="view.profile" defaultMessage="View profile" />,
  className,
}: Props) {
  // Any type but a person leads to the organisations.
  const list = type === WANT_TO_MEET_TYPE.PERSON ? APP_PATHS.PEOPLE : APP_PATHS.ORGANIZATION;
  const path = appRouter.url((at) => at.reset(list).move(recipientId).value);
  const open = (event: MouseEvent): void => {
    // Without this the browser could follow the anchor as well, beside the navigation below.
    event.preventDefault();
    if (stopPropagation) event.stopPropagation();
    onClick?.(event);
    if (linkTarget) window.open(path, linkTarget);
    else appRouter.push(path);
  };
  return (
    <Wrapper>
      {renderWithDiv ? (
        <div
          className={className}
          onClick={clickable ? open : undefined}
          {...(isTabStop && {
            role: "link",
            tabIndex: 0,
            onKeyDown: followByEnter,
          })}
        >
          {children}
        </div>
      ) : (
        <AppLink
          className={className}
          to={path}
          onClick={clickable ? open : onClick}
          openInNewTab={linkTarget === "_blank"}
        >
          {children}
        </AppLink>
      )}
    </Wrapper>
  );
}

export default ViewProfileButton;
