import { FocusReturn } from "korvessa-ui/hooks/use-focus-return";
import { Modal as KitModal } from "korvessa-vendor/antd";
import type { ModalFuncProps, ModalProps } from "korvessa-vendor/antd";
import type { MouseEvent } from "korvessa-vendor/react";

const stop = (event: MouseEvent): void => event.stopPropagation();

/**
 * The kit's dialog. For React it lies within the element that opens it: without this a click on its text would also be
 * one on the card or link around that element.
 */
const Modal = (props: ModalProps) => (
  <span role="presentation" style={{ display: "contents" }} onClick={stop}>
    {/* Most dialogs are drawn only while they are open: the kit has no time to give the focus back. */}
    {props.open && <FocusReturn />}
    <KitModal {...props} />
  </span>
);

/** Opens a question by itself, where no view could hold its dialog. */
export const ask = ({ icon, ...question }: ModalFuncProps) =>
  // The kit gives room to icons of this class.
  KitModal.confirm({ ...question, ...(icon && { icon: <span className="anticon">{icon}</span> }) });

export default Modal;
