import { OrganizationListItem } from "korvessa-ui/components/organizations/profiles/item";
import { ListListing } from "korvessa-ui/components/shared/lists/listing";
import { GroupedTable } from "korvessa-ui/components/shared/tables/grouped/table";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { DEFAULT_GROUP_OPTIONS, GROUP_SORT_TYPES } from "korvessa-utilities/constants/organizations";
import { sortBy } from "korvessa-vendor/lodash";
import { useMemo } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";
import type { Manager } from "korvessa-ui/composers/paginable/manager";

type Profile = RecordIn<"organizations-profiles">;
type Table = ComponentProps<typeof GroupedTable<Profile>>;

/** Whether organisations stand under their kinds, not under letters. */
export const isGroupedByType = (widgetConfig: object | null | undefined): boolean =>
  textOf(widgetConfig, "groupSortType") === GROUP_SORT_TYPES.BY_TYPE.value;

/** How the organisations of some labels are shown. */
type GroupOption = Readonly<{
  key: string | undefined;
  labelsIds: readonly unknown[];
  hasDescription: boolean;
  hasTags: boolean;
  hasColorBorder: boolean;
}>;

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

const readOptions = (widgetConfig: object | null | undefined): GroupOption[] =>
  listOf(memberOf(widgetConfig, "groupSortOptions")).map((option) => ({
    key: textOf(option, "key"),
    labelsIds: listOf(memberOf(option, "labelsIds")),
    hasDescription: Boolean(memberOf(option, "includeDescriptionOnTiles")),
    hasTags: Boolean(memberOf(option, "includeTagsOnTiles")),
    hasColorBorder: Boolean(memberOf(option, "useColorBorders")),
  }));

type Props = Omit<Table, "items" | "Item" | "onRowClick" | "PaginableManager"> &
  Readonly<{
    profiles: readonly Profile[];
    onRowClick?: ((organizationId: string) => void) | undefined;
    PaginableManager: Table["PaginableManager"] & Pick<Manager, "List">;
    /** Says by `groupSortType` and `groupSortOptions` how the organisations are grouped. */
    widgetConfig?: object | null | undefined;
  }>;

/** Those without a label that groups them come last. */
const LAST = 999;
const SMALL = "m-small";

const classNameOf = (key: string | null | undefined): string =>
  Object.values(DEFAULT_GROUP_OPTIONS).find((option) => option.key === key)?.className ?? SMALL;

/** Organisations as cards, on request in groups by their kind, the important ones larger. */
function OrganizationsTableView({ profiles, onRowClick, widgetConfig, PaginableManager, ...rest }: Props) {
  const isByType = isGroupedByType(widgetConfig);
  const labels = useTracker(
    () => new Map(profiles.map((profile) => [profile._id, profile.getLabelsForGroupingAndSorting()[0]])),
    [profiles],
  );
  const options = useMemo(() => (isByType ? readOptions(widgetConfig) : []), [isByType, widgetConfig]);
  const optionOf = ({ labelsIds = [] }: Profile): GroupOption | undefined =>
    options.find((option) => labelsIds.some((id) => option.labelsIds.includes(id)));
  const sizeOf = (profile: Profile): string => classNameOf(optionOf(profile)?.key);
  const items = isByType
    ? sortBy(profiles.filter(optionOf), ({ _id }) => labels.get(_id)?.position ?? LAST)
    : profiles;
  const grouping = isByType && {
    showFullGroupValue: true,
    groupClassNames: "m-grid",
    getGroup: ({ _id }: Profile) => labels.get(_id)?.name,
    getItemClassName: sizeOf,
    getGroupClassName: sizeOf,
    shouldShowDescription: (profile: Profile) => Boolean(optionOf(profile)?.hasDescription),
    shouldUseColorBorders: (profile: Profile) => Boolean(optionOf(profile)?.hasColorBorder),
    getCardBorderColor: ({ _id }: Profile) => labels.get(_id)?.color,
  };
  const hasTags = (profile: Profile): boolean => Boolean(optionOf(profile)?.hasTags);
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
