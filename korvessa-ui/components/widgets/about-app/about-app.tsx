/*
 * Shows two version numbers and answers one request. The store version is read from the global
 * AppVersion at each render, and the app version comes from a constant. A click on the last line
 * runs check, which asks the getOfflineInfo prop what is kept and dispatches the answer as a flash
 * message, so the widget holds no state of its own.
 */
import { show } from "korvessa-ui/actions/flashes";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { AppDispatch } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { FLASH_SUCCESS, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { appVersion } from "korvessa-utilities/constants/version";

declare global {
  /** The phone shell knows which version its store has delivered. */
  var AppVersion: Readonly<{ version?: string }> | undefined;
}

type Props = Omit<WidgetViewProps, "widgetConfig"> &
  Readonly<{
    /** What the phone keeps of the event; nothing where it keeps nothing. */
    getOfflineInfo: () => Promise<string | undefined>;
    dispatch: AppDispatch;
  }>;

/** Which versions somebody has before them, and on request what the phone has kept. */
const AboutAppWidget = compose(
  withReduxConnect(),
  styleNames(),
)(({ styleName, tagName, getOfflineInfo, dispatch }: Props) => {
  // Both outcomes are handled in one then call, so the second function hears only of a rejected
  // getOfflineInfo, not of an error thrown while the first one dispatches. An undefined or empty
  // answer is no failure: it gives the warning that the cache is not available yet.
  const check = (): void => {
    getOfflineInfo().then(
      (info) =>
        dispatch(
          info
            ? show(`Offline cache. ${info}`, FLASH_SUCCESS, null, false, 0)
            : show("Offline cache is not available yet", FLASH_WARNING, null, false, 0),
        ),
      (error: unknown) => {
        _console.error("The offline cache could not be read:", error);
        dispatch(show("The offline cache could not be read", FLASH_WARNING));
      },
    );
  };
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <p>
        <i className="fal fa-info-circle" aria-hidden />
      </p>
      <p>
        Store Version: <b>{globalThis.AppVersion?.version ?? "N/A"}</b>
      </p>
      <p>
        App Version: <b>{appVersion}</b>
      </p>
      <p style={{ cursor: "pointer" }} {...BUTTON_ROLE} onClick={check}>
        Offline: <b>check status</b>
      </p>
    </WidgetFrame>
  );
});

export default AboutAppWidget;
