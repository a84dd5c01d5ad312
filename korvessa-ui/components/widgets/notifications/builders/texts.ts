import type {
  CardAction,
  FormatMessage,
} from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { isInternal, openExternalLink } from "korvessa-ui/components/shared/app-link-helpers";
import type { NotificationAction } from "korvessa-utilities/constants/notifications";
import { NOTIFICATION_ACTIONS } from "korvessa-utilities/constants/notifications";

export { default as stripHtml } from "korvessa-utilities/common/strip-html";

/** How many characters of a message a card shows. */
export const MESSAGE_LENGTH = 25;

/** At most so many characters, the last of them an ellipsis where something was left out. */
export function truncate(text: string, length: number): string {
  const characters = Array.from(text);
  return characters.length > length
    ? `${characters
        .slice(0, length - 1)
        .join("")
        .trimEnd()}…`
    : text;
}

/** Pages of the application begin with a slash. */
export const toPath = (url: string): string => (url.startsWith("/") || url.includes("://") ? url : `/${url}`);

/** A button that opens a page. */
export const openAction = (type: NotificationAction, text: string, url: string): CardAction => ({
  type,
  text,
  onClick: ({ appRouter }) => {
    if (isInternal(url)) appRouter?.push((at) => at.reset(toPath(url), { keepQuery: false }).value);
    else openExternalLink(url, true);
  },
});

/** The buttons of a card whose one button opens its page; none where there is no page. */
export const seeDetailsAction = (
  url: string | null | undefined,
  formatMessage: FormatMessage,
): readonly CardAction[] =>
  url
    ? [
        openAction(
          NOTIFICATION_ACTIONS.SEE_DETAILS,
          formatMessage({ id: "actions.see.details", defaultMessage: "See details" }),
          url,
        ),
      ]
    : [];
