import { AlphaHeading } from "korvessa-ui/components/shared/tables/grouped/alpha-heading";
import { RowButtonLoader } from "korvessa-ui/components/shared/tables/grouped/row-button-loader";
import { Group } from "korvessa-ui/components/shared/tables/grouped/group";
import type { GroupProps } from "korvessa-ui/components/shared/tables/grouped/group";
import type { Identified } from "korvessa-ui/composers/paginable/elements";
import type { Manager } from "korvessa-ui/composers/paginable/manager";

type Props<Item extends Identified> = Omit<GroupProps<Item>, "groupClassName" | "PaginableManager"> &
  Readonly<{
    PaginableManager: Pick<Manager, "Item" | "Group" | "Heading" | "LoaderTop" | "LoaderBottom">;
    /** The name of an item's group. Without it the list is one group without a heading. */
    getGroup?: ((item: Item) => string | null | undefined) | undefined;
    /** Groups are named by the whole value, not by its first letter. */
    showFullGroupValue?: boolean | undefined;
    groupClassNames?: string | undefined;
    isLoading?: boolean | undefined;
  }>;

type Grouped<Item> = Readonly<{ key: string; name: string; items: Item[] }>;

/** Neighbours of the same name stand together, so that the list keeps its order. */
function groupItems<Item>(items: readonly Item[], nameOf: (item: Item) => string): Grouped<Item>[] {
  const groups: Grouped<Item>[] = [];
  const times = new Map<string, number>();
  for (const item of items) {
    const name = nameOf(item);
    const last = groups.at(-1);
    if (last?.name === name) last.items.push(item);
    else {
      const time = times.get(name) ?? 0;
      times.set(name, time + 1);
      groups.push({ key: `${name}-${time}`, name, items: [item] });
    }
  }
  return groups;
}

/** A letter without its accents, as lists are sorted; "#" for what begins otherwise. */
export function initialOf(text: string): string {
  const [first = ""] = text.trim().normalize("NFD").toLowerCase();
  return /[a-z]/.test(first) ? first : /\p{L}/u.test(first) ? first : "#";
}

/** The items of a list in groups, with what brings the pages before and after them. */
export function GroupedTable<Item extends Identified>({
  items = [],
  getGroup,
  showFullGroupValue = false,
  groupClassNames,
  PaginableManager,
  isLoading,
  ...rest
}: Props<Item>) {
  const { Group: GroupPart, Heading, LoaderTop, LoaderBottom } = PaginableManager;
  const nameOf = (item: Item): string => {
    const value = getGroup?.(item) ?? "";
    return showFullGroupValue || !getGroup ? value : initialOf(value);
  };
  return (
    <>
      <LoaderTop key="loader-top" component={RowButtonLoader} loading={isLoading} />
      {groupItems(items, nameOf).map(({ key, name, items: own }) => (
        <section key={key} className="flex-group">
          {name && (
            <Heading
              component={AlphaHeading}
              name={name}
              value={name}
              {...(showFullGroupValue && { textDisplay: (value: string) => value })}
            />
          )}
          <GroupPart
            {...rest}
            component={Group<Item>}
            name={name}
            items={own}
            groupClassName={groupClassNames}
            PaginableManager={PaginableManager}
          />
        </section>
      ))}
      <LoaderBottom key="loader-bottom" component={RowButtonLoader} loading={isLoading} />
    </>
  );
}
