import { userId } from "korvessa-platform/accounts/current-user";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { MyQrCodeWidget } from "korvessa-ui/components/widgets/my-qr-code";
import type { QrCode } from "korvessa-ui/components/widgets/my-qr-code/my-qr-code";
import { blockScreenshots, unblockScreenshots } from "korvessa-ui/containers/helpers/cordova";
import { withNativeApp } from "korvessa-ui/containers/widgets/shared/with-native-app";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { useEffect, useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

const OPTIONS = {
  transform: (answer: unknown): QrCode => ({
    qrCodeUrl: textOf(answer, "qrCodeUrl"),
    loginQrCode: textOf(answer, "loginQrCode"),
  }),
  queueIfOffline: false,
  isRead: true,
};

/** The code on a badge says whose it is: the page draws it itself, for entrances without a connection. */
async function drawOwnCode(): Promise<string | undefined> {
  const id = nonreactive(userId);
  if (!id) return undefined;
  const { toString } = await import("korvessa-vendor/qrcode/in-page");
  return `data:image/svg+xml,${encodeURIComponent(await toString(id, { type: "svg", width: 264 }))}`;
}

/**
 * The signed-in person's codes. The one on their badge is there without a connection too. As long as they are shown nobody
 * takes a picture of the phone app's screen.
 */
export default compose(
  widget("MyQrCode"),
  withNativeApp,
)((props: Omit<ComponentProps<typeof MyQrCodeWidget>, "qrCode">) => {
  const { call, data } = useMethod("users.getQrCode", OPTIONS);
  const [ownCode, setOwnCode] = useState<string>();
  useEffect(() => {
    call().catch((error: unknown) => _console.error("The QR codes could not be read:", error));
    drawOwnCode().then(setOwnCode, (error: unknown) => _console.error("The code was not drawn:", error));
    blockScreenshots();
    return () => void unblockScreenshots();
  }, [call]);
  const isOwnPage = props.page?.systemPageType === TYPES.MY_QR_CODE;
  // The server's picture may hang in a full network, where its address has arrived.
  const qrCode = ownCode && isOwnPage ? { qrCodeUrl: ownCode } : data;
  return qrCode ? <MyQrCodeWidget {...props} qrCode={qrCode} /> : null;
});
