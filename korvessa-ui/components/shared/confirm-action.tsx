/*
 * Puts a question between a click and an action. The first click only opens the dialog; confirming
 * it calls onAction and closes it without waiting for the outcome, and cancelling just closes it.
 * Whether the question is open is known to this component alone.
 */
import { show } from "korvessa-ui/actions/flashes";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { AppDispatch } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import type { ModalProps } from "korvessa-vendor/antd";
import { Suspense, useState } from "korvessa-vendor/react";
import type { ComponentType, MouseEvent, SyntheticEvent } from "korvessa-vendor/react";

/**
 * The dialog's code comes through a dynamic import, so it is drawn inside Suspense, and only while
 * the question is open.
 */
const Modal = lazyPart(() => import("korvessa-ui/components/shared/kit/modal"));

export type ActionProps = Readonly<{
  actionText: string;
  styleName: StyleName;
  onClick: (event: MouseEvent) => void;
}>;

const ActionButton = ({ actionText, styleName, onClick }: ActionProps) => (
  <button type="button" {...styleName("button", "m-small m-outline-danger")} onClick={onClick}>
    {actionText}
  </button>
);

/**
 * The three omitted properties are set here after the rest is spread, so no parent can replace
 * them; a given title does replace actionText.
 */
type Props = Omit<ModalProps, "open" | "onOk" | "onCancel"> &
  Readonly<{
    /** What is clicked to begin with. */
    ActionComponent?: ComponentType<ActionProps>;
    actionText?: string;
    /** Calls back when it is done, with the error if it has failed. */
    onAction: (done: (error?: unknown) => void) => void;
    dispatch: AppDispatch;
    styleName?: StyleName;
  }>;

const MIDDLE = { size: "middle" } as const;

/** Does something that cannot be undone, after asking. The question are the children. */
export function ConfirmAction({
  ActionComponent = ActionButton,
  actionText = "Delete",
  onAction,
  dispatch,
  styleName = styleNameDefault,
  children,
  ...rest
}: Props) {
  const [isAsking, setIsAsking] = useState(false);
  // React events bubble along the component tree, even out of a dialog drawn elsewhere in the
  // page. Without the stop, a click would also reach handlers of whatever surrounds the button.
  const turn = (isOpen: boolean) => (event: SyntheticEvent) => {
    event.stopPropagation();
    setIsAsking(isOpen);
  };
  const act = (event: SyntheticEvent): void => {
    event.stopPropagation();
    // Calling back without an error shows nothing. A failure becomes a flash, because the dialog
    // does not stay open for it.
    onAction((error) => {
      if (error) dispatch(show(whyFailed(error), FLASH_WARNING));
    });
    setIsAsking(false);
  };
  return (
    <>
      <ActionComponent actionText={actionText} styleName={styleName} onClick={turn(true)} />
      {isAsking && (
        <Suspense>
          <Modal
            okButtonProps={MIDDLE}
            cancelButtonProps={MIDDLE}
            title={actionText}
            {...rest}
            open
            onOk={act}
            onCancel={turn(false)}
          >
            {children}
          </Modal>
        </Suspense>
      )}
    </>
  );
}
