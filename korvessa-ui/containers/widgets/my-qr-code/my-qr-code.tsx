import { MyQrCodeWidget } from "korvessa-ui/components/widgets/my-qr-code";
import type { QrCode } from "korvessa-ui/components/widgets/my-qr-code/my-qr-code";
import { blockScreenshots, unblockScreenshots } from "korvessa-ui/containers/helpers/cordova";
import { withNativeApp } from "korvessa-ui/containers/widgets/shared/with-native-app";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { useLocalStorage } from "korvessa-ui/hooks/use-local-storage";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { keyOfOwnCode } from "korvessa-utilities/lib/offline/own-code";
import { useEffect } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

const OPTIONS = {
  transform: (answer: unknown): QrCode => ({
    qrCodeUrl: textOf(answer, "qrCodeUrl"),
    loginQrCode: textOf(answer, "loginQrCode"),
  }),
  queueIfOffline: false,
  isRead: true,
};

/**
 * The signed-in person's codes. The one on their badge is there without a connection too. As long as they are shown nobody
 * takes a picture of the phone app's screen.
 */
export default compose(
  widget("MyQrCode"),
  withNativeApp,
)((props: Omit<ComponentProps<typeof MyQrCodeWidget>, "qrCode">) => {
  const { call, data } = useMethod("users.getQrCode", OPTIONS);
  const [keptUrl, keepUrl] = useLocalStorage<string | null>(keyOfOwnCode(), null);
  useEffect(() => {
    call().then(
      (answer) => keepUrl(textOf(answer, "qrCodeUrl") ?? null),
      (error: unknown) => _console.error("The QR codes could not be read:", error),
    );
    blockScreenshots();
    return () => void unblockScreenshots();
  }, [call, keepUrl]);
  const kept =
    keptUrl && props.page?.systemPageType === TYPES.MY_QR_CODE ? { qrCodeUrl: keptUrl } : undefined;
  const qrCode = data ?? kept;
  return qrCode ? <MyQrCodeWidget {...props} qrCode={qrCode} /> : null;
});
