import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { IconPickerProps } from "korvessa-ui/components/forms/fields/icon-picker/icon-picker";
import { Icon } from "korvessa-ui/components/shared/icon";
import { FULL_LIST } from "korvessa-utilities/ui/icons-list";

const OPTIONS = FULL_LIST.map((key) => ({ key, text: key.replace(/^fa-/, "").replaceAll("-", " ") }));

/** Apart from the picker, so that the names of all icons come only with the first one. */
const IconSelect = (props: IconPickerProps) => (
  <AdvancedSelect
    placeholder="Find an icon"
    showSearch
    {...props}
    options={OPTIONS}
    optionRenderer={(text, key) => (
      <>
        <Icon name={`far ${key}`} /> {text}
      </>
    )}
  />
);

export default IconSelect;
