/*
 * Edits an address as two parts, a beginning from a select and a typed rest, while the form sees
 * one string. `split` takes the address apart, and both `type` and `choose` join it again for
 * `onChange`. The parts live in state and are split anew only when the form brings an address that
 * differs from them.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { AdvancedText } from "korvessa-ui/components/forms/fields/advanced-text";
import type { AdvancedTextProps } from "korvessa-ui/components/forms/fields/advanced-text";
import { useState } from "korvessa-vendor/react";

export const URL_PROTOCOLS = {
  HTTP: "http://",
  HTTPS: "https://",
  MAILTO: "mailto:",
  TEL: "tel:",
} as const;

const INTERNAL = "/";

export type UrlProps = Omit<AdvancedTextProps, "addonBefore" | "defaultValue" | "onChange" | "onBlur"> &
  Readonly<{
    onChange?: ((address: string) => void) | undefined;
    /**
     * Gets null when nothing follows the beginning, so "tel:" alone does not count as an address.
     */
    onBlur?: ((address: string | null) => void) | undefined;
    /** Offers addresses within the event, too. */
    allowInternal?: boolean | undefined;
    /** Hears of an address that has just become an internal one, before the form does. */
    onInternalSelected?: ((address: string) => void) | undefined;
    supportedProtocols?: readonly string[] | undefined;
  }>;

type Parts = Readonly<{ protocol: string; rest: string }>;

function split(address: string, protocols: readonly string[]): Parts {
  const protocol = [INTERNAL, ...protocols].find((one) => address.startsWith(one));
  return protocol
    ? { protocol, rest: address.slice(protocol.length) }
    : { protocol: URL_PROTOCOLS.HTTP, rest: address };
}

/** An address, whose beginning is chosen and whose rest is typed. */
export function Url({
  allowInternal = true,
  onChange,
  onInternalSelected,
  value,
  onBlur,
  disabled,
  supportedProtocols = Object.values(URL_PROTOCOLS),
  ...props
}: UrlProps) {
  const address = value ?? "";
  const [seen, setSeen] = useState(address);
  const [{ protocol, rest }, setParts] = useState(() => split(address, supportedProtocols));
  if (address !== seen) {
    setSeen(address);
    if (address !== protocol + rest) setParts(split(address, supportedProtocols));
  }
  const choices = [
    ...supportedProtocols.map((key) => ({ key, text: key })),
    ...(allowInternal ? [{ key: INTERNAL, text: "Internal" }] : []),
  ];

  const type = (typed: string): void => {
    // A whole address typed or pasted into the text brings its own beginning: "tel:123" while
    // "mailto:" is chosen switches to "tel:" instead of giving "mailto:tel:123". A leading "/"
    // counts only where internal addresses are offered.
    const isWhole = choices.some(({ key }) => typed.startsWith(key));
    const parts = isWhole ? split(typed, supportedProtocols) : { protocol, rest: typed };
    setParts(parts);
    onChange?.(parts.protocol + parts.rest);
  };
  const choose = (chosen: string): void => {
    // This must stay ahead of `onChange`, as the listener is promised the address before the form
    // gets it.
    if (chosen === INTERNAL) onInternalSelected?.(chosen + rest);
    onChange?.(chosen + rest);
    setParts({ protocol: chosen, rest });
  };
  return (
    <AdvancedText
      {...props}
      value={rest}
      disabled={disabled}
      onChange={({ target }) => type(target.value)}
      onBlur={() => onBlur?.(rest ? protocol + rest : null)}
      addonBefore={
        <AdvancedSelect
          aria-label="Kind of address"
          options={choices}
          value={protocol}
          disabled={disabled}
          style={{ width: 90 }}
          onSelect={(key) => choose(String(key))}
        />
      }
    />
  );
}
