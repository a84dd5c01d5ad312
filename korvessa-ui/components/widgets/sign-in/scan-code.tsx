/*
 * Offers a link that opens the code scanner, and renders nothing outside the Cordova app. The
 * scanner is imported on the first tap, so that the page does not load it beforehand.
 */
import { show } from "korvessa-ui/actions/flashes";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { noop } from "korvessa-vendor/lodash";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import { useDispatch } from "korvessa-vendor/react-redux";

/** In the phone app members sign in without a password by the code that their computer shows them. */
export function ScanCode() {
  const dispatch: AppDispatch = useDispatch();
  if (!isCordova()) return null;
  const scan = async (): Promise<void> => {
    const { onScan } = await import("korvessa-ui/actions/scanner");
    // `onScan` returns a function that must itself be called, hence the second pair of brackets.
    await onScan({ dispatch, setCheckIn: noop })();
  };
  // A failed import and a failed scan both end here, because `scan` awaits the two in turn.
  const fail = () => dispatch(show("The scanner could not be opened.", FLASH_ALERT));
  return (
    <p className="sign-in-callout">
      <AppLink onClick={() => void scan().catch(fail)} data-cy="scan-login-code">
        <FormattedMessage id="scan.qr.code" defaultMessage="Scan QR Code" />
      </AppLink>
    </p>
  );
}
