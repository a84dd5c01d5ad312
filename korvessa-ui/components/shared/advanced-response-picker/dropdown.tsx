/*
 * Draws the list of options and, while one is being added or changed, the controls beneath it. The
 * rows and the controls hold no state: they call the picker's handlers and are drawn again from
 * what it returns. The cursor is an index into availableOptions, shared by the keyboard, the mouse
 * and the row ids. An effect keeps the whole dropdown in view when its size or the visible part of
 * the window changes.
 */
import { ColorBar } from "korvessa-ui/components/shared/advanced-response-picker/color-bar";
import type { ListedOption } from "korvessa-ui/components/shared/advanced-response-picker/listed";
import type { Picker } from "korvessa-ui/components/shared/advanced-response-picker/use-picker";
import { Icon } from "korvessa-ui/components/shared/icon";
import { VirtualList } from "korvessa-ui/components/shared/virtual-list";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";

/** As the sheet has them. */
const ROW_HEIGHT = 40;
/**
 * With rows of 40 this leaves room for seven and a half of them. Both numbers go to VirtualList
 * and have to change together with the sheet.
 */
const HEIGHT = 300;

/** A click on an icon is none on its row. */
const only =
  (act: () => void) =>
  (event: MouseEvent): void => {
    // The row toggles its option on click, so without this a press on the pencil would also change
    // the selection.
    event.stopPropagation();
    act();
  };

type RowProps = Readonly<{
  option: ListedOption;
  /**
   * The position in availableOptions. It must count as the cursor does, because the input names
   * the active row by it.
   */
  index: number;
  picker: Picker;
  listId: string;
  canEdit: boolean;
}>;

/** The keyboard reaches what the icons do from the input: they are there for the mouse. */
function Row({ option, index, picker, listId, canEdit }: RowProps) {
  const { isControlsVisible, onToggleValue, onEditOption, onCancelAddOption } = picker;
  const { id, value, color, isUnselected, isFocused, isNew } = option;
  // The cross has two meanings: while the controls are open it cancels the adding or changing,
  // otherwise it toggles the option, as a click on the row does.
  const remove = isControlsVisible ? onCancelAddOption : () => onToggleValue(id);
  // The focused row looks selected even when it is not chosen; aria-selected below goes by the
  // choice alone.
  const className = clsx(
    "arp_label-list-item",
    (!isUnselected || isFocused) && "m-selected",
    isControlsVisible && isNew && "m-new",
    isFocused && "m-focused",
  );
  // Moving the mouse makes a row the focused one, and the check keeps further moves within it from
  // calling the picker again. A new option shows the cross though it is not selected yet, but no
  // pencil.
  return (
    <div
      id={`${listId}-${index}`}
      className={className}
      role="option"
      aria-selected={!isUnselected}
      data-cy="option"
      onClick={() => onToggleValue(id)}
      onMouseMove={() => {
        if (!isFocused) picker.onDropdownItemMouseOver(index);
      }}
    >
      {color && <span className="arp_label-list-pill" style={{ backgroundColor: color }} />}
      <span className="arp_label-list-text">{value}</span>
      {canEdit && !isUnselected && (
        <Icon name="arp_label-list-edit fal fa-pencil" onClick={only(() => onEditOption(id))} />
      )}
      {(!isUnselected || isNew) && (
        <Icon name="arp_label-list-remove fal fa-times" data-cy="remove-option" onClick={only(remove)} />
      )}
    </div>
  );
}

type Props = Readonly<{
  picker: Picker;
  listId: string;
  allowNewOption: boolean;
  hideColorSelection: boolean;
}>;

/** The options to choose from, and what is needed to add one or to change it. */
export function Dropdown({ picker, listId, allowNewOption, hideColorSelection }: Props) {
  const { availableOptions, cursor, isControlsVisible, isEditingOption, onAddOption } = picker;
  const ref = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const { visualViewport } = window;
    // Without this browser feature there is nothing to listen to, and no scrolling is done either.
    if (!visualViewport) return undefined;
    // The keyboard of a phone comes after the list, and would cover it, or what is added to it by typing.
    const show = (): void => ref.current?.scrollIntoView({ block: "nearest" });
    // The controls make the dropdown taller, so it is brought into view as soon as they appear.
    // With "nearest" the page stays still if it already fits.
    if (isControlsVisible) show();
    visualViewport.addEventListener("resize", show);
    // Each run of the effect makes its own show function, so the cleanup has to remove that very
    // one or listeners would pile up.
    return () => visualViewport.removeEventListener("resize", show);
  }, [isControlsVisible]);
  // Hiding the colour selection takes away just the colour bar; the button that adds or changes
  // the option remains. Rows can be edited only where new options are allowed.
  return (
    <div ref={ref} className="arp_dropdown">
      <VirtualList
        id={listId}
        className="arp_label-list"
        role="listbox"
        aria-label="Options"
        items={availableOptions}
        height={HEIGHT}
        rowHeight={ROW_HEIGHT}
        activeIndex={cursor}
      >
        {(option, index) => (
          <Row
            key={option.id}
            option={option}
            index={index}
            picker={picker}
            listId={listId}
            canEdit={allowNewOption}
          />
        )}
      </VirtualList>
      {isControlsVisible && (
        <div className="arp_dropdown-controls">
          {!hideColorSelection && <ColorBar picker={picker} />}
          <button type="button" className="arp_dropdown-submit" onClick={onAddOption}>
            {isEditingOption ? "Change Option" : "Add Option"}
          </button>
        </div>
      )}
    </div>
  );
}
