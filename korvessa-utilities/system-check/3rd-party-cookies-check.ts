import { serviceAddress } from "korvessa-utilities/constants/service-address";

const SUPPORTED = "3pc.supported";
const UNSUPPORTED = "3pc.unsupported";

/** A page of another site that tries to keep a cookie and tells this one whether it could. */
export const COOKIE_TEST_PAGE = serviceAddress("cookieTest", "");

export type CookiesCheck = Readonly<{ supported: boolean; timedOut: boolean }>;

/**
 * Whether the browser lets other sites keep cookies, on which embedded players rely. No answer within the time
 * limit counts as a no; with a limit of 0 the check waits as long as it takes.
 */
export function thirdPartyCookiesCheck(timeoutMs = 2000): Promise<CookiesCheck> {
  return new Promise((resolve) => {
    const frame = document.createElement("iframe");
    frame.id = "3pc";
    frame.src = COOKIE_TEST_PAGE || "about:blank";
    frame.style.display = "none";
    frame.style.position = "fixed";

    let timer: ReturnType<typeof setTimeout> | undefined;
    const settle = (check: CookiesCheck): void => {
      clearTimeout(timer);
      window.removeEventListener("message", onMessage);
      frame.remove();
      resolve(check);
    };
    const onMessage = ({ origin, data }: MessageEvent<unknown>): void => {
      if (!COOKIE_TEST_PAGE || origin !== new URL(frame.src).origin) return;
      if (data !== SUPPORTED && data !== UNSUPPORTED) return;
      settle({ supported: data === SUPPORTED, timedOut: false });
    };

    window.addEventListener("message", onMessage);
    if (timeoutMs !== 0) timer = setTimeout(() => settle({ supported: false, timedOut: true }), timeoutMs);
    document.body.append(frame);
  });
}
