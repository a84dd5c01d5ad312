/*
 * Edits a style sheet length as two controls, a number and a unit, and tells the form one joined
 * string. It keeps no state: both parts are read from `value` on every render, so a change shows
 * only once the form hands it back.
 */
import { NumberInput } from "korvessa-ui/components/forms/inputs/number";
import { Option } from "korvessa-ui/components/forms/inputs/option";
import { Select } from "korvessa-ui/components/forms/inputs/select";
import { Unlabelled } from "korvessa-ui/components/forms/labelling";

const UNITS = ["px", "%", "em", "rem", "vw", "vh"] as const;

type Props = Readonly<{
  /** A length as style sheets have it, such as "12px". */
  value?: string | null | undefined;
  onChange?: ((value: string | null) => void) | undefined;
  className?: string | undefined;
  disabled?: boolean | undefined;
}>;

/** A length: a number and its unit. */
function Size({ value, onChange, className, disabled }: Props) {
  // "12px" gives "12" and "px", and a bare "12" gets "px". Text that does not match, such as
  // "auto", leaves the number empty, which also switches the unit off, as a unit alone is no
  // length.
  const [, number = "", unit = UNITS[0]] = /^(-?[\d.]+)([a-z%]+)?$/.exec(value?.trim() ?? "") ?? [];
  return (
    <div className={className} style={{ display: "flex", gap: 5 }}>
      <NumberInput
        value={number}
        disabled={disabled}
        onChange={(typed) => onChange?.(typed === null ? null : `${typed}${unit}`)}
      />
      <Unlabelled>
        <Select
          aria-label="Unit"
          className="input"
          style={{ width: "auto" }}
          value={unit}
          disabled={disabled || !number}
          onChange={(chosen) => onChange?.(`${number}${chosen ?? UNITS[0]}`)}
        >
          {UNITS.map((name) => (
            <Option key={name} name={name} value={name} />
          ))}
        </Select>
      </Unlabelled>
    </div>
  );
}

export default Size;
