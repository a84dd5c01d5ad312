/*
 * Offers time zones in a searchable select. Before a search the list holds the usual zones and the
 * current one; typing searches all of them by offset, name and abbreviation. The filtering is done
 * here, so the select's own is switched off.
 */
import { containsText } from "korvessa-platform/documents/folded-text";
import KitSelect from "korvessa-ui/components/forms/fields/advanced-select/kit-select";
import type { TimezoneSelectProps } from "korvessa-ui/components/forms/fields/timezone-select/timezone-select";
import { allZones, usualZones } from "korvessa-ui/components/forms/fields/timezone-select/zones";
import { useState } from "korvessa-vendor/react";

export default function ZoneSelect({
  value,
  onBlur,
  onFocus,
  onChange,
  onSelect,
  ...rest
}: TimezoneSelectProps) {
  const [typed, setTyped] = useState("");
  // Without the current zone in the short list, a rare one would have no option to take its name
  // from. `includes` compares objects, which works because `allZones` and `usualZones` are
  // computed once and share them. Blank typing counts as no search.
  const zones = typed.trim()
    ? allZones().filter(({ searched }) => containsText(searched, typed))
    : allZones().filter((zone) => zone.value === value || usualZones().includes(zone));
  return (
    <KitSelect
      {...rest}
      options={zones.map((zone) => ({ key: zone.value, text: zone.name }))}
      value={value || null}
      showSearch
      filterOption={false}
      defaultActiveFirstOption={false}
      notFoundContent={null}
      onSearch={setTyped}
      onChange={(zone) => onChange?.(typeof zone === "string" ? zone : null)}
      onSelect={(zone) => onSelect?.(String(zone))}
      onFocus={() => onFocus?.()}
      // Whoever leaves after a search without a choice changes nothing.
      onBlur={() => onBlur?.(value)}
    />
  );
}
