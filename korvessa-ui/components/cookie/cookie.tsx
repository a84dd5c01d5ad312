/*
 * Keeps a notice about cookies on the page while a flag in local storage is 0. The button sets the
 * flag to 1, which hides the notice at once and on later visits with the same storage.
 */
import "korvessa-ui/components/cookie/cookie.css";
import { useLocalStorage } from "korvessa-ui/hooks/use-local-storage";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

/**
 * Both forms of the message begin with this; the longer one adds a sentence with a link.
 */
const AGREEMENT =
  "By using this website, you agree to our use of cookies. We use cookies to provide you with a great experience.";

/** Tells visitors of a browser about cookies, until they have read it. The setting `addresses.terms` says more. */
export function Cookie() {
  const [isAccepted, setIsAccepted] = useLocalStorage("COOKIE_POPUP_CLOSED_KEY", 0);
  // The hook stands above this return, because hooks have to run in the same order at each render.
  if (isAccepted || isCordova()) return null;
  const terms = serviceAddress("terms", "");
  const accept = (event: MouseEvent): void => {
    event.preventDefault();
    setIsAccepted(1);
  };
  // Draws the link part of the message. Without an address for the terms the message has no such
  // part, and the text would come out plain.
  const link = (text: ReactNode) =>
    terms ? (
      <a href={terms} target="_blank" rel="noreferrer">
        <b>{text}</b>
      </a>
    ) : (
      text
    );
  return (
    <div className="cookie-container" data-cy="cookie-banner">
      <p>
        <i className="fas fa-cookie-bite" aria-hidden />
        &nbsp;{" "}
        <FormattedMessage
          id="cookie.agreement"
          defaultMessage={terms ? `${AGREEMENT} Find out more information <link>here</link>` : AGREEMENT}
          values={{ link }}
        />
      </p>
      <button
        type="button"
        id="cookie-accept-button"
        className="button accept-button m-small"
        onClick={accept}
      >
        <FormattedMessage id="cookie.accept.button" defaultMessage="I understand" />
      </button>
    </div>
  );
}
