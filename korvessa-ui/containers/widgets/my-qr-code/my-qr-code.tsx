import { MyQrCodeWidget } from "korvessa-ui/components/widgets/my-qr-code";
import type { QrCode } from "korvessa-ui/components/widgets/my-qr-code/my-qr-code";
import { blockScreenshots, unblockScreenshots } from "korvessa-ui/containers/helpers/cordova";
import { withNativeApp } from "korvessa-ui/containers/widgets/shared/with-native-app";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { useEffect } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

const OPTIONS = {
  transform: (answer: unknown): QrCode => ({
    qrCodeUrl: textOf(answer, "qrCodeUrl"),
    loginQrCode: textOf(answer, "loginQrCode"),
  }),
};

/** The signed-in person's codes. As long as they are shown nobody takes a picture of the phone app's screen. */
export default compose(
  widget("MyQrCode"),
  withNativeApp,
)((props: Omit<ComponentProps<typeof MyQrCodeWidget>, "qrCode">) => {
  const { call, data } = useMethod("users.getQrCode", OPTIONS);
  useEffect(() => {
    call().catch((error: unknown) => _console.error("The QR codes could not be read:", error));
    blockScreenshots();
    return () => void unblockScreenshots();
  }, [call]);
  return data ? <MyQrCodeWidget {...props} qrCode={data} /> : null;
});
