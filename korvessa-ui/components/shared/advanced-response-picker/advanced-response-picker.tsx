/*
 * Puts together the picker: the chosen options, the search input, the list that drops down and the
 * help text. usePicker holds the state and the handlers, and the one picker object it returns is
 * passed to the parts, so they all see the same cursor and selection. Ids made here tie the input
 * to the list and its rows for screen readers. Clicks and keys bubble from the parts to the
 * wrapper, which is why several handlers stop them or check where they began.
 */
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { Chosen } from "korvessa-ui/components/shared/advanced-response-picker/chosen";
import { Dropdown } from "korvessa-ui/components/shared/advanced-response-picker/dropdown";
import { pickerStyles } from "korvessa-ui/components/shared/advanced-response-picker/styles";
import { usePicker } from "korvessa-ui/components/shared/advanced-response-picker/use-picker";
import type { Picker, PickerProps } from "korvessa-ui/components/shared/advanced-response-picker/use-picker";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { useId } from "korvessa-vendor/react";
import type { KeyboardEvent, MouseEvent, ReactNode } from "korvessa-vendor/react";

type Props = PickerProps &
  Readonly<{
    label?: ReactNode;
    helpText?: ReactNode;
    className?: string | undefined;
    hideColorSelection?: boolean | undefined;
    /**
     * Until this is true neither valid nor invalid shows: an untouched field with invalid set gets
     * no error style.
     */
    touched?: boolean | undefined;
    valid?: boolean | undefined;
    invalid?: boolean | undefined;
    inline?: boolean | undefined;
    hidden?: boolean | undefined;
    /**
     * Supplied by withJssStyles, which wraps the component.
     */
    styleName: StyleName;
  }>;

const HelpText = ({ children }: Readonly<{ children: ReactNode }>) =>
  isApp ? (
    <p className="app-help-text m-field">{children}</p>
  ) : (
    <p className="help-text">
      <Icon name="far fa-question-circle" /> {children}
    </p>
  );

type SearchProps = Readonly<{
  picker: Picker;
  /** The ids of the input and of the list that it opens. */
  id: string;
  /**
   * Rows take their ids from it and their index, so the input can point at the active one: with
   * list id "a-list" and cursor 2, that is "a-list-2".
   */
  listId: string;
  /**
   * Not drawn here; it only tells whether the input needs a spoken name of its own.
   */
  label: ReactNode;
  allowNewOption: boolean;
  disabled: boolean;
}>;

/** Where options are searched for, and new ones are typed. */
function Search({ picker, id, listId, label, allowNewOption, disabled }: SearchProps) {
  // Spread before the other attributes, so those written out below win where both set the same
  // one.
  const labelling = useLabelling();
  // Compared with undefined further down, not tested for truth, because 0 is the first row and a
  // valid cursor.
  const { cursor } = picker;
  return (
    <input
      {...labelling}
      ref={picker.inputSearchRef}
      id={id}
      className="arp_input"
      role="combobox"
      aria-label={label || labelling?.["aria-labelledby"] ? undefined : "Search options"}
      aria-expanded={picker.isDropDownVisible}
      aria-controls={listId}
      aria-activedescendant={cursor === undefined ? undefined : `${listId}-${cursor}`}
      autoComplete="off"
      placeholder={allowNewOption ? "Search or add an option" : "Search options"}
      disabled={disabled}
      value={picker.searchFieldValue}
      onChange={({ currentTarget }) => picker.onSearch(currentTarget.value)}
      onKeyDown={picker.onInputKeyDown}
      onFocus={picker.onFocus}
    />
  );
}

/** Chooses options from a list that can be searched. Where it is allowed, new ones are added on the way. */
export const AdvancedResponsePicker = withJssStyles({
  name: "AdvancedResponsePicker",
  styles: pickerStyles,
})(function AdvancedResponsePicker({
  label,
  helpText,
  className,
  hideColorSelection = false,
  touched = false,
  valid = false,
  invalid = false,
  inline = false,
  hidden = false,
  styleName,
  ...props
}: Props) {
  // The hook gets the remaining props whole. That is why disabled and allowNewOption are read from
  // props afterwards and not taken out in the parameter list, where the hook would lose them.
  const picker = usePicker(props);
  const { disabled = false, allowNewOption = false } = props;
  const { isDropDownVisible, isInputSearchVisible, isShowMultiple, availableOptions } = picker;
  const ownId = useId();
  // An id from the surrounding labelling comes first, so that a label drawn outside still points
  // at this input.
  const id = useLabelling()?.id ?? ownId;
  const listId = `${id}-list`;
  const state = { inline, disabled, success: touched && valid, error: touched && invalid, hide: hidden };
  const openByKey = (event: KeyboardEvent): void => {
    // Keys typed in the input or pressed on an icon bubble up to here as well. Without the check
    // on the target, a space in the search text would be swallowed by preventDefault.
    if (event.target !== event.currentTarget || !["Enter", " ", "ArrowDown"].includes(event.key)) return;
    // Keeps the space bar and the arrow from scrolling the page.
    event.preventDefault();
    picker.onInputExpand();
  };
  const toggle = (event: MouseEvent): void => {
    // The wrapper around the arrow expands on click, so a click that went on would open the list
    // again right after it was closed.
    event.stopPropagation();
    if (isDropDownVisible) picker.onInputCollapse();
    else picker.onInputExpand();
  };
  // The wrapper can be reached by Tab only while there is no search input; otherwise the input is
  // the stop. The status element stays mounted and just its text changes, since screen readers
  // announce changes in a live region that is already there.
  return (
    <div
      {...styleName("advancedResponsePicker", className, "field", state)}
      ref={picker.rootRef}
      onKeyDown={picker.onKeyDown}
    >
      {label && (
        <label className="arp_label" data-cy="field-label" htmlFor={id}>
          {label}
        </label>
      )}
      <div
        ref={picker.inputWrapRef}
        className={`arp_input-wrap${isShowMultiple ? " m-show-arrow" : ""}`}
        role="group"
        aria-label="Chosen options"
        tabIndex={isInputSearchVisible ? -1 : 0}
        onClick={picker.onInputExpand}
        onKeyDown={openByKey}
      >
        {isShowMultiple && (
          <Icon
            name={`arp_input-wrap-arrow fal fa-chevron-${isDropDownVisible ? "up" : "down"}`}
            onClick={toggle}
          />
        )}
        <Chosen picker={picker} />
        {isInputSearchVisible && <Search {...{ picker, id, listId, label, allowNewOption, disabled }} />}
      </div>
      {isDropDownVisible && (
        <Dropdown
          picker={picker}
          listId={listId}
          allowNewOption={allowNewOption}
          hideColorSelection={hideColorSelection}
        />
      )}
      <div className="arp_status" role="status">
        {isDropDownVisible && `${availableOptions.length} options`}
      </div>
      {helpText && <HelpText>{helpText}</HelpText>}
    </div>
  );
});
