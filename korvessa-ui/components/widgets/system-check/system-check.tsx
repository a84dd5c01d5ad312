/*
 * Runs the system checks on demand and lists their outcomes in a table. Pressing the button first
 * turns `run` off, and the effect turns it on again after a pause, so that `useSystemCheck` sees a
 * change even when checks have run before. The body then shows the running notice, the results or
 * an invitation to start, in that order of precedence.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { SYSTEM_CHECK_RESULT_TYPES, useSystemCheck } from "korvessa-ui/hooks/use-system-check";
import type { SystemCheck } from "korvessa-utilities/system-check/system-check";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useState } from "korvessa-vendor/react";

const { SUCCESS, ERROR, WARNING } = SYSTEM_CHECK_RESULT_TYPES;

/**
 * The type asks for an icon for each possible result, so a new kind of result does not compile
 * until it has one here.
 */
const ICONS: Readonly<Record<SystemCheck["result"], string>> = {
  [SUCCESS]: "fa-check-circle t-success",
  [ERROR]: "fa-times-circle t-danger",
  [WARNING]: "fa-exclamation-triangle t-warning",
};

/** The present results stay this long after the button was pressed. */
const PAUSE = 500;

/**
 * One row for each check, keyed by its `type`, which must therefore be unique in the list. The
 * help text is left out where the check succeeded.
 */
const Checks = ({
  checks,
  styleName,
}: Readonly<{ checks: readonly SystemCheck[]; styleName: StyleName }>) => (
  <table {...styleName("systemCheckTable", "m-unstackable")}>
    <tbody>
      {checks.map(({ type, name, result, message, helpText }) => (
        <tr key={type}>
          <td className="check">
            <div className="checkTitle">
              <i className={`icon fas ${ICONS[result]}`} aria-hidden />
              {name}
            </div>
            {result !== SUCCESS && <div className="checkHelp">{helpText}</div>}
          </td>
          <td className="result">{message}</td>
        </tr>
      ))}
    </tbody>
  </table>
);

/** Tries whether the member's browser and device are fit for the event, and says what helps where they are not. */
const SystemCheckWidget = styleNames()(({ styleName, tagName }: Omit<WidgetViewProps, "widgetConfig">) => {
  const appRouter = useAppRouter();
  // A `run` parameter in the address starts the checks on the first render, without a press. Later
  // changes of the address do not matter, since the initial value is read once.
  const [run, setRun] = useState(() => appRouter?.hasQueryParam("run") ?? false);
  const [isAsked, setIsAsked] = useState(false);
  const { checks, isLoading, checksFailed } = useSystemCheck(run);
  // Pressing again during the pause does not restart it, because `isAsked` is already true:
  // presses at 0 and 300 ms still start the checks at 500 ms.
  useEffect(() => {
    if (!isAsked) return undefined;
    const timer = setTimeout(() => {
      setIsAsked(false);
      setRun(true);
    }, PAUSE);
    // Clears the timer when the widget goes away during the pause, so that no checks start
    // afterwards.
    return () => clearTimeout(timer);
  }, [isAsked]);
  const ask = (): void => {
    setRun(false);
    setIsAsked(true);
  };
  // The running notice needs `run` as well as `isLoading`, so it cannot appear during the pause.
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <div className="d-flex d-align-items-center l-mb-40">
        <h2 className={clsx("t-h1 l-mb-0", !checksFailed && "page-title")}>
          System Check {checksFailed && "Failed"}
        </h2>
        <Button
          {...styleName("runChecksButton")}
          isAppButton
          type="button"
          label="Run Checks"
          onClick={ask}
        />
      </div>
      {run && isLoading ? (
        <EmptyState
          icon="fal fa-circle-notch fa-spin"
          title="Running checks"
          text="These will only take a minute."
          styleName={styleName}
        />
      ) : checks.length > 0 ? (
        <Checks checks={checks} styleName={styleName} />
      ) : (
        <EmptyState
          icon="fal fa-question-circle"
          title="System checks haven't run yet"
          text="You can start the check manually by clicking the Run Checks button"
          styleName={styleName}
        />
      )}
    </WidgetFrame>
  );
});

export default SystemCheckWidget;
