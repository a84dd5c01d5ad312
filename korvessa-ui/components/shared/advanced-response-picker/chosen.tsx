/*
 * Shows the chosen options as a list, each with the controls that the picker's flags allow:
 * moving, editing, removing. Nothing is stored here; a control calls a handler of the picker with
 * the option's id, and the new selection comes back through selectedOptions. The list sits inside
 * a wrapper that reacts to clicks itself, so the controls keep their clicks to themselves.
 */
import { idOf } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { Picker } from "korvessa-ui/components/shared/advanced-response-picker/use-picker";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { Icon } from "korvessa-ui/components/shared/icon";
import { clsx } from "korvessa-vendor/clsx";
import type { MouseEvent } from "korvessa-vendor/react";

type ControlProps = Readonly<{ name: string; label: string; onClick: () => void; "data-cy"?: string }>;

const Control = ({ label, onClick, ...rest }: ControlProps) => {
  const click = (event: MouseEvent): void => {
    // Otherwise a press on the cross would also reach the item, which starts editing when large,
    // and the wrapper, which opens the list.
    event.stopPropagation();
    onClick();
  };
  return <Icon {...BUTTON_ROLE} {...rest} aria-label={label} onClick={click} />;
};

type OrderProps = Readonly<{ id: string; text: string; index: number; picker: Picker }>;

/**
 * Moves an option by one place, giving the target index and not a direction. Of three options, the
 * middle one has index 1, so up asks for 0 and down for 2.
 */
function Order({ id, text, index, picker: { selectedOptions, onPositionChange } }: OrderProps) {
  const isFirst = index === 0;
  // A single option is both first and last, so both arrows get the disabled style.
  const isLast = index === selectedOptions.length - 1;
  return (
    <span className="arp_label-list-order-ctrl">
      <Control
        name={clsx("far fa-chevron-up", isFirst && "m-disabled")}
        label={`Move ${text} up`}
        onClick={() => onPositionChange(id, index - 1)}
      />
      <Control
        name={clsx("far fa-chevron-down", isLast && "m-disabled")}
        label={`Move ${text} down`}
        onClick={() => onPositionChange(id, index + 1)}
      />
    </span>
  );
}

type ItemProps = Readonly<{ option: PickerOption; index: number; picker: Picker }>;

function Item({ option, index, picker }: ItemProps) {
  // Large items can be edited by a click anywhere on them and also get a pencil. On the others no
  // handler is set, so a click goes on to the wrapper and opens the list.
  const { isLargeSelectedOptions, isPositionControlsVisible, isRemoveActionVisible } = picker;
  const { onEditOption, onRemoveSelectedOption } = picker;
  const id = idOf(option);
  // An option without a value gets an empty text, which keeps "undefined" out of the labels of its
  // controls.
  const { value: text = "", color } = option;
  const edit = (event: MouseEvent): void => {
    // Stops the wrapper from expanding the list on top of the edit that begins here.
    event.stopPropagation();
    onEditOption(id);
  };
  return (
    <li
      className={clsx("arp_label-list-item m-selected", isLargeSelectedOptions && "m-large")}
      data-cy="option"
      onClick={isLargeSelectedOptions ? edit : undefined}
    >
      {color && <span className="arp_label-list-pill" style={{ backgroundColor: color }} />}
      {isPositionControlsVisible && <Order id={id} text={text} index={index} picker={picker} />}
      <span className="arp_label-list-text">{text}</span>
      {isLargeSelectedOptions && (
        <Control
          name="arp_label-list-edit fal fa-pencil"
          label={`Edit ${text}`}
          onClick={() => onEditOption(id)}
        />
      )}
      {isRemoveActionVisible && (
        <Control
          name="arp_label-list-remove fal fa-times"
          data-cy="remove-option"
          label={`Remove ${text}`}
          onClick={() => onRemoveSelectedOption(id)}
        />
      )}
    </li>
  );
}

/** The options that are chosen, in their order. */
export const Chosen = ({ picker }: Readonly<{ picker: Picker }>) => (
  <ul className="arp_label-list">
    {picker.selectedOptions.map((option, index) => (
      <Item key={idOf(option)} option={option} index={index} picker={picker} />
    ))}
  </ul>
);
