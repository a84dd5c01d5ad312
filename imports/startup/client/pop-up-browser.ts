import { cordovaOpenHandler } from "korvessa-ui/components/shared/app-link-helpers";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";

declare global {
  /** Opens a link in the phone app's browser. Answers whether the caller has to follow it themselves. */
  var PopUpBrowser: ((address: string) => boolean) | undefined;
  /** A page that is drawn ahead for crawlers is complete when this is true. */
  var prerenderReady: boolean | undefined;
}

export function popUpBrowser(address: string): boolean {
  if (!isCordova()) return true;
  cordovaOpenHandler({ to: address })();
  return false;
}
