/*
 * Draws organisations as cards in the grouped table, either as one flat list in the order received
 * or, when the widget groups by type, under headings. The grouped form draws on two sources. A
 * profile's first label gives the heading, the sort position and the border colour, while the
 * first configured option that shares a label with the profile gives the card size and the tile
 * switches. Both are looked up per profile, by id in the label map or by searching the options.
 */
import { OrganizationListItem } from "korvessa-ui/components/organizations/profiles/item";
import { ListListing } from "korvessa-ui/components/shared/lists/listing";
import { GroupedTable } from "korvessa-ui/components/shared/tables/grouped/table";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { DEFAULT_GROUP_OPTIONS, GROUP_SORT_TYPES } from "korvessa-utilities/constants/organizations";
import { sortBy } from "korvessa-vendor/lodash";
import type { ComponentProps } from "korvessa-vendor/react";
import type { Manager } from "korvessa-ui/composers/paginable/manager";

type Profile = RecordIn<"organizations-profiles">;
type Table = ComponentProps<typeof GroupedTable<Profile>>;

type Grouping = Pick<WidgetConfigOf<"OrganizationsList">, "groupSortType" | "groupSortOptions">;

/** Whether organisations stand under their kinds, not under letters. */
export const isGroupedByType = (widgetConfig: Grouping | undefined): boolean =>
  widgetConfig?.groupSortType === GROUP_SORT_TYPES.BY_TYPE.value;

type Props = Omit<Table, "items" | "Item" | "onRowClick" | "PaginableManager"> &
  Readonly<{
    profiles: readonly Profile[];
    onRowClick?: ((organizationId: string) => void) | undefined;
    /**
     * The list component is needed besides what the table itself takes, because the view wraps the
     * table in it.
     */
    PaginableManager: Table["PaginableManager"] & Pick<Manager, "List">;
    widgetConfig?: Grouping | undefined;
  }>;

/** Those without a label that groups them come last. */
const LAST = 999;
const SMALL = "m-small";

const classNameOf = (key: string | null | undefined): string =>
  Object.values(DEFAULT_GROUP_OPTIONS).find((option) => option.key === key)?.className ?? SMALL;

/** Organisations as cards, on request in groups by their kind, the important ones larger. */
function OrganizationsTableView({ profiles, onRowClick, widgetConfig, PaginableManager, ...rest }: Props) {
  const isByType = isGroupedByType(widgetConfig);
  // Sorting, headings and border colours read this one map, so they agree on which label counts.
  // It depends on the profiles and has to be keyed by the same `_id` that the callbacks look up.
  const labels = useTracker(
    () => new Map(profiles.map((profile) => [profile._id, profile.getLabelsForGroupingAndSorting()[0]])),
    [profiles],
  );
  // Without grouping by type this is empty, so no profile finds an option and tags are off by
  // default.
  const options = (isByType && widgetConfig?.groupSortOptions) || [];
  // The first match in the configured order wins: with options for [a] and then [a, b], a profile
  // labelled a and b takes the first.
  const optionOf = ({ labelsIds = [] }: Profile) =>
    options.find((option) => labelsIds.some((id) => option.labelsIds?.includes(id)));
  const sizeOf = (profile: Profile): string => classNameOf(optionOf(profile)?.key);
  // Grouping drops the profiles that match no option. The sort is stable, so equal positions keep
  // their incoming order, and a position of 0 counts as a real one.
  const items = isByType
    ? sortBy(profiles.filter(optionOf), ({ _id }) => labels.get(_id)?.position ?? LAST)
    : profiles;
  // When this is false, spreading it adds nothing. Otherwise it overrides properties of the same
  // name from the caller, since it is spread after them.
  const grouping = isByType && {
    showFullGroupValue: true,
    groupClassNames: "m-grid",
    getGroup: ({ _id }: Profile) => labels.get(_id)?.name,
    getItemClassName: sizeOf,
    getGroupClassName: sizeOf,
    shouldShowDescription: (profile: Profile) => Boolean(optionOf(profile)?.includeDescriptionOnTiles),
    shouldUseColorBorders: (profile: Profile) => Boolean(optionOf(profile)?.useColorBorders),
    getCardBorderColor: ({ _id }: Profile) => labels.get(_id)?.color,
  };
  // This is a fallback: a `shouldShowTags` from the caller wins, even when it is false.
  const hasTags = (profile: Profile): boolean => Boolean(optionOf(profile)?.includeTagsOnTiles);
  return (
    <PaginableManager.List component={ListListing}>
      <GroupedTable
        {...rest}
        {...grouping}
        items={items}
        Item={OrganizationListItem}
        shouldShowTags={rest.shouldShowTags ?? hasTags}
        onRowClick={({ organizationId }) => onRowClick?.(organizationId)}
        PaginableManager={PaginableManager}
      />
    </PaginableManager.List>
  );
}

export const OrganizationsTable = withElementQueries()(OrganizationsTableView);
