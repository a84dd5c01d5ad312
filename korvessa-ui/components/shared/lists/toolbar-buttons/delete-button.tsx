/*
 * Shows a toolbar button that removes the selected rows, at once or after a question. A click goes
 * through useSelection, which warns when nothing is selected. After that RemoveConfirm decides the
 * path: without it remove is called directly, with it a dialog opens and the answer given there
 * leads to remove. The dialog's frame can be replaced through RemoveModal.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { ActionButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/action-button";
import { useSelection } from "korvessa-ui/components/shared/lists/toolbar-buttons/use-selection";
import type { SelectionMeta } from "korvessa-ui/components/shared/search-filter-sort/search-filter-sort";
import { Suspense, useState } from "korvessa-vendor/react";
import type { ComponentType, PropsWithChildren } from "korvessa-vendor/react";

const Modal = lazyPart(() => import("korvessa-ui/components/shared/kit/modal"));

type Remove = (options?: Readonly<Record<string, unknown>>) => void;

/** The question that stands in the dialog, with its own ways to answer it. */
export type RemoveConfirmProps = Readonly<{
  community?: unknown;
  count: number;
  text: string;
  remove: Remove;
  onDone: () => void;
}>;

type RemoveModalProps = PropsWithChildren<
  Readonly<{ visible: boolean; onCancel: () => void; onOk: () => void }>
>;

/**
 * The frame used by default. It has no footer, so the answers have to come from RemoveConfirm
 * inside it, which gets remove and a callback to close. onOk is of use to a replacement that draws
 * a confirm button of its own.
 */
const PlainModal = ({ visible, children, ...rest }: RemoveModalProps) => (
  <Suspense>
    <Modal {...rest} open={visible} footer={null}>
      {children}
    </Modal>
  </Suspense>
);

type Props = Readonly<{
  community?: unknown;
  getSelectionMeta?: (() => SelectionMeta) | undefined;
  remove: Remove;
  RemoveModal?: ComponentType<RemoveModalProps> | undefined;
  /** Without it the selected rows are removed at once. */
  RemoveConfirm?: ComponentType<RemoveConfirmProps> | undefined;
}>;

/** Removes what is selected in a list. */
export function DeleteButton({
  community,
  getSelectionMeta,
  remove,
  RemoveModal = PlainModal,
  RemoveConfirm,
}: Props) {
  const [isAsking, setIsAsking] = useState(false);
  const withSelection = useSelection("delete", getSelectionMeta);
  // Both are meant for the question; the defaults cover a list without getSelectionMeta.
  const { count = 0, text = "" } = getSelectionMeta?.() ?? {};
  const close = (): void => setIsAsking(false);
  // The answer for a frame with its own confirm button. It calls remove without options, while
  // RemoveConfirm is handed remove itself and can pass some.
  const removeAll = (): void => {
    remove();
    close();
  };
  return (
    <>
      <ActionButton
        icon="far fa-trash-alt"
        id="delete"
        text="Delete"
        onClick={withSelection(() => (RemoveConfirm ? setIsAsking(true) : remove()))}
      />
      {isAsking && RemoveConfirm && (
        <RemoveModal visible onCancel={close} onOk={removeAll}>
          <RemoveConfirm community={community} count={count} text={text} remove={remove} onDone={close} />
        </RemoveModal>
      )}
    </>
  );
}
