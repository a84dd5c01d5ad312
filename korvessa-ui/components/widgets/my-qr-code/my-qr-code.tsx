/*
 * Shows one of two QR codes, depending on the page it stands on. On the member's own code page
 * that is the badge code with a hint; elsewhere it is the code that signs in a phone, below
 * instructions for the app. The second needs both a build of the app and a login code. If either
 * is missing, a notice says which, but not before it is known whether there is an app.
 */
import { Image } from "korvessa-ui/components/image/image";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { textOf } from "korvessa-utilities/common/operation";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { FormattedMessage } from "korvessa-vendor/react-intl";

/**
 * Two codes with different uses: qrCodeUrl is meant to be scanned by others at the event, while
 * loginQrCode gives access to the account. Mixing them up would show the latter to anyone who
 * scans badges. Either may be absent.
 */
export type QrCode = Readonly<{ qrCodeUrl?: string | undefined; loginQrCode?: string | undefined }>;

type Props = Omit<WidgetViewProps, "widgetConfig"> &
  Readonly<{
    /**
     * Without a page, or with one of another type, the widget behaves as the sign-in variant.
     */
    page?: Readonly<{ systemPageType?: SystemPageType | null | undefined }> | undefined;
    qrCode: QrCode;
    /** What there is of a phone app has arrived. */
    isNativeAppKnown?: boolean | undefined;
  }>;

/** Its squares keep sharp edges, however large it is drawn. */
const SHARP = { imageRendering: "pixelated" } as const;

/**
 * The app's name is put in place of the appName tag inside the message, so a translation can move
 * it within the sentence but has to keep the tag. The last paragraph warns against sharing,
 * because the code drawn below it opens the account.
 */
const Steps = ({ appName }: Readonly<{ appName: string | undefined }>) => (
  <>
    <p className="paragraph-node">
      <FormattedMessage
        id="my.qr.code.part.one"
        defaultMessage="To automatically sign yourself in to this event's mobile app:"
      />
    </p>
    <p className="paragraph-node">
      <br />
    </p>
    <ol className="ordered-list-node">
      <li className="list-item-node">
        <FormattedMessage
          id="my.qr.code.part.two"
          defaultMessage="Install the app <appName></appName> to your mobile device from the Apple or Google Play store"
          values={{ appName: () => <b key="appName">{appName}</b> }}
        />
      </li>
      <li className="list-item-node">
        <FormattedMessage
          id="my.qr.code.part.three"
          defaultMessage={'Click "Sign In" and then "Scan QR Code" from the home screen'}
        />
      </li>
      <li className="list-item-node">
        <FormattedMessage id="my.qr.code.part.four" defaultMessage="Scan the QR code below." />
      </li>
    </ol>
    <p className="paragraph-node">
      <b>
        <FormattedMessage
          id="my.qr.code.part.five"
          defaultMessage="Important: Do not share this QR code with anyone, as it provides access to your personal account."
        />
      </b>
    </p>
  </>
);

/** The code on a member's badge; on other pages the one by which their phone signs in. */
const MyQrCodeWidget = styleNames()(({ page, qrCode, isNativeAppKnown, styleName, tagName }: Props) => {
  const community = useCommunity();
  // Worked out again when the community changes. It stays undefined while there is no community,
  // which further down counts as having no app.
  const build = useTracker(() => community?.getBuildMetaData(), [community]);
  // The one switch between the two variants: every block below tests it, so they never appear
  // together.
  const isOwnPage = page?.systemPageType === TYPES.MY_QR_CODE;
  // Without a URL the result is falsy and React draws nothing, so callers need not check first.
  // The alt text differs per code, since the picture says nothing to a screen reader.
  const draw = (url: string | undefined, alt: string) =>
    url && <Image {...styleName("qrCode")} src={url} alt={alt} style={SHARP} />;
  // Off the own page there are three outcomes. With a build and a login code, the steps and the
  // code appear at once, whatever isNativeAppKnown says. With one of them missing, nothing is
  // drawn until that flag is set, so the notice does not flash up during loading. After that, a
  // build without a code advises signing in by email, and no build means there is no app.
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      {isOwnPage && draw(qrCode.qrCodeUrl, "My QR code")}
      {isOwnPage && <p {...styleName("qrHint")}>Let it be scanned at the entrance and at booths.</p>}
      {!isOwnPage && !(build && qrCode.loginQrCode) && isNativeAppKnown && (
        <EmptyState
          icon="fal fa-mobile"
          showTitle={false}
          text={
            build
              ? "There is no code for your phone. Sign in to the app with your email address."
              : "This event has no phone app to sign in to."
          }
        />
      )}
      {!isOwnPage && build && qrCode.loginQrCode && (
        <>
          <div {...styleName("qrText")}>
            <Steps appName={textOf(build.generalInfo, "appName")} />
          </div>
          {draw(qrCode.loginQrCode, "The QR code by which my phone signs in")}
        </>
      )}
    </WidgetFrame>
  );
});

export default MyQrCodeWidget;
