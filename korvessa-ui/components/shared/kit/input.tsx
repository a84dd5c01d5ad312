/*
 * Lets the kit's text input take addons on either side. With at least one, the parts are joined in
 * a compact row of full width; with none, the input is drawn bare.
 */
import { Input as KitInput, Space } from "korvessa-vendor/antd";
import type { InputProps } from "korvessa-vendor/antd";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Omit<InputProps, "addonBefore" | "addonAfter"> &
  Readonly<{ addonBefore?: ReactNode; addonAfter?: ReactNode }>;

/**
 * Elements are joined as they stand; plain text needs the kit's frame.
 */
const toAddon = (addon: ReactNode): ReactNode =>
  typeof addon === "string" ? <Space.Addon>{addon}</Space.Addon> : addon;

/** The kit's text input, joined with what stands before and after it. */
const Input = ({ addonBefore, addonAfter, ...rest }: Props) =>
  addonBefore || addonAfter ? (
    <Space.Compact block>
      {toAddon(addonBefore)}
      <KitInput {...rest} />
      {toAddon(addonAfter)}
    </Space.Compact>
  ) : (
    <KitInput {...rest} />
  );

export default Input;
