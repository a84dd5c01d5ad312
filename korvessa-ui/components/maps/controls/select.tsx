/*
 * Offers the given maps by name and hands the id of the chosen one to `setSelectedMapId`. Without
 * maps it is disabled and says so in its placeholder; without a selected map its value is the
 * empty string. The list is copied before it is sorted, as `sort` would change the caller's array
 * in place.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";

type NamedMap = Readonly<{ _id: string; name: string }>;

export type SelectProps = Readonly<{
  maps?: readonly NamedMap[] | undefined;
  selectedMap?: NamedMap | null | undefined;
  setSelectedMapId: (mapId: string) => void;
}>;

/** The tenth floor comes after the second. */
const byName = (one: NamedMap, other: NamedMap): number =>
  one.name.localeCompare(other.name, undefined, { numeric: true });

/** Chooses one of the event's maps. */
export const Select = ({ maps = [], selectedMap, setSelectedMapId }: SelectProps) => (
  <AdvancedSelect
    aria-label="Map"
    className="m-orange maps_select m-small"
    dropdownClassName="ant-select-dropdown-min-height"
    dropdownMatchSelectWidth={false}
    options={[...maps].sort(byName).map(({ _id, name }) => ({ key: _id, text: name }))}
    value={selectedMap?._id ?? ""}
    disabled={maps.length === 0}
    placeholder={maps.length === 0 ? "No available maps" : undefined}
    onChange={(mapId) => {
      // The select's value may be of another type; the setter takes strings only, so anything else
      // is dropped.
      if (typeof mapId === "string") setSelectedMapId(mapId);
    }}
  />
);
