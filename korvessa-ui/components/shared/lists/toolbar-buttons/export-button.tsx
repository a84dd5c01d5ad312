/*
 * Shows the button that starts an export, in a form that depends on how many types there are. A
 * single type is exported on the click itself, with wording and visibility set by where the list
 * is shown. Otherwise the click opens a dialog with one button for each type marked
 * visibleInAdmin. Both paths end in handleExport with the type's value; the export itself is the
 * caller's work.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { ActionButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/action-button";
import { Suspense, useState } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

const Modal = lazyPart(() => import("korvessa-ui/components/shared/kit/modal"));

/** What a list can be exported as. */
type ExportType = Readonly<{
  value: string;
  name?: string | undefined;
  description?: string | undefined;
  /** Offered where there are several. */
  visibleInAdmin?: boolean | undefined;
}>;

type Props = Readonly<{
  exportTypes?: readonly ExportType[] | undefined;
  handleExport: (value: string) => void;
  isAdminAndNotPreview?: boolean | undefined;
  isAppOrPreview?: boolean | undefined;
  /** The community lets members export its people. */
  isAppExportAllowed?: boolean | undefined;
}>;

const ICON = "far fa-download";

/** Writes a list as a table. */
export function ExportButton({
  exportTypes = [],
  handleExport,
  isAdminAndNotPreview = false,
  isAppOrPreview = false,
  isAppExportAllowed = false,
}: Props) {
  const intl = useIntl();
  // The hooks stand before the early returns, since React needs the same ones called at every
  // render, even if the number of types changes in between.
  const [isChoosing, setIsChoosing] = useState(false);
  const [only] = exportTypes;
  // The length tells one type from several; testing the element as well rules out undefined for
  // the code below.
  if (only && exportTypes.length === 1) {
    const begin = (): void => handleExport(only.value);
    if (isAdminAndNotPreview) return <ActionButton icon={ICON} id="export" text="Export" onClick={begin} />;
    // Outside administration both flags are needed: with isAppOrPreview alone nothing is drawn,
    // and with isAppExportAllowed as well the button reads Export People List.
    if (!isAppOrPreview || !isAppExportAllowed) return null;
    return (
      <ActionButton
        className="toolbar_action-button m-outline m-small"
        icon={ICON}
        id="export.people.list"
        text="Export People List"
        onClick={begin}
      />
    );
  }
  // visibleInAdmin is read just in this branch, so it has no effect on a single type.
  return (
    <>
      <ActionButton icon={ICON} id="export" text="Export" onClick={() => setIsChoosing(true)} />
      {isChoosing && (
        <Suspense>
          <Modal
            open
            footer={null}
            title={intl.formatMessage({ id: "export.types", defaultMessage: "Export types" })}
            onCancel={() => setIsChoosing(false)}
          >
            {exportTypes
              .filter(({ visibleInAdmin }) => visibleInAdmin)
              .map(({ value, name, description }) => (
                <div key={value} className="l-mb-20">
                  <p>{description}</p>
                  <button
                    type="button"
                    className="button button--small button--orange"
                    onClick={() => {
                      handleExport(value);
                      setIsChoosing(false);
                    }}
                  >
                    <Icon name={ICON} />
                    <span>{name}</span>
                  </button>
                </div>
              ))}
          </Modal>
        </Suspense>
      )}
    </>
  );
}
