import { Radio as RadioInput } from "korvessa-ui/components/forms/inputs/radio";
import type { RadioProps as InputProps } from "korvessa-ui/components/forms/inputs/radio";
import { Icon } from "korvessa-ui/components/shared/icon";
import { uniqueId } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

export type RadioProps = Pick<
  InputProps,
  "checked" | "className" | "disabled" | "onBlur" | "onChange" | "onFocus" | "value"
> &
  Readonly<{
    name: string;
    /** The name that all radios of a group share: the browser leaves one of them chosen. */
    group?: string | undefined;
    label?: ReactNode;
    /** The classes of a font icon, or an element. */
    icon?: ReactNode;
    children?: ReactNode;
  }>;

export function Radio({ className, name, group = name, label = name, icon, children, ...rest }: RadioProps) {
  const [id] = useState(() => uniqueId(`${name}-`));
  return (
    <div className={className}>
      <RadioInput {...rest} id={id} name={group} />
      <label htmlFor={id}>
        <span>
          {typeof icon === "string" && icon ? <Icon name={icon} aria-label={name} /> : icon || label}
        </span>
      </label>
      {children}
    </div>
  );
}

export default Radio;
