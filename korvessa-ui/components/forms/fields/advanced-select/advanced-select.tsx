import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Pending } from "korvessa-ui/components/forms/fields/pending";
import type {
  OptionRenderer,
  SelectKey,
  SelectOptions,
} from "korvessa-ui/components/forms/fields/advanced-select/options";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { Suspense } from "korvessa-vendor/react";
import type { AriaAttributes, CSSProperties, FocusEvent, ReactNode } from "korvessa-vendor/react";

const KitSelect = lazyPart(() => import("korvessa-ui/components/forms/fields/advanced-select/kit-select"));

/** A key, or a list of them where several can be chosen; null for none. */
export type SelectValue = SelectKey | readonly SelectKey[] | null;

export type AdvancedSelectProps = AriaAttributes &
  FormNotes &
  Readonly<{
    options?: SelectOptions | undefined;
    value?: SelectValue | undefined;
    onChange?: ((value: SelectValue) => void) | undefined;
    onSelect?: ((key: SelectKey) => void) | undefined;
    onSearch?: ((typed: string) => void) | undefined;
    onFocus?: ((event: FocusEvent<HTMLElement>) => void) | undefined;
    onBlur?: ((event: FocusEvent<HTMLElement>) => void) | undefined;
    /** In a "combobox" what is typed counts, and the options are suggestions. */
    mode?: "default" | "combobox" | "multiple" | "tags" | undefined;
    optionRenderer?: OptionRenderer | undefined;
    /** Offers an empty entry first, which takes the choice back. */
    includeBlank?: boolean | undefined;
    /** Shows keys such as font families without their quotation marks. */
    hideQuotes?: boolean | undefined;
    /** Shows the options from the beginning. */
    defaultActive?: boolean | undefined;
    /** Where several can be chosen, the options go after each choice, so that they cover nothing for long. */
    closesOnSelect?: boolean | undefined;
    showSearch?: boolean | undefined;
    /** Whether what is typed filters the options, or which of them it leaves. */
    filterOption?: boolean | ((typed: string, option: unknown) => boolean) | undefined;
    optionFilterProp?: string | undefined;
    notFoundContent?: ReactNode;
    /** Stands for a choice that is not among the options: its record is gone. */
    goneText?: string | undefined;
    showArrow?: boolean | undefined;
    defaultActiveFirstOption?: boolean | undefined;
    dropdownMatchSelectWidth?: boolean | undefined;
    dropdownClassName?: string | undefined;
    getPopupContainer?: ((trigger: HTMLElement) => HTMLElement) | undefined;
    id?: string | undefined;
    name?: string | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    placeholder?: string | undefined;
    disabled?: boolean | undefined;
    autoFocus?: boolean | undefined;
    tabIndex?: number | undefined;
    "data-cy"?: string | undefined;
  }>;

/** A select of the component kit. */
export const AdvancedSelect = (props: AdvancedSelectProps) => (
  <Suspense fallback={<Pending className={props.className} style={props.style} />}>
    <KitSelect {...props} />
  </Suspense>
);
