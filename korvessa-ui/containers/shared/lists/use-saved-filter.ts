import { getCollection } from "korvessa-platform/collection/registry";
import type {
  FilterValues,
  ListFilterProps,
} from "korvessa-ui/components/shared/lists/list-filter/list-filter";
import type { FilterChoice, SavedFilter } from "korvessa-ui/components/shared/lists/list-filter/select";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { FilterTarget } from "korvessa-utilities/constants/filter-targets";
import { pick } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";
import { useDispatch, useSelector } from "korvessa-vendor/react-redux";

type Needed = Readonly<{
  filterTarget?: FilterTarget | undefined;
  widgetConfig?: Readonly<{ _id?: string | undefined }> | null | undefined;
}>;

const SAVED = ["_id", "name", "group", "disjunctive", "searchBy", "sortBy", "limit"] as const;

const isSaved = (choice: FilterChoice): choice is SavedFilter => choice !== null && "_id" in choice;

/** Only administrators need them, and they bring the code of their calls. */
const loadActions = () => import("korvessa-ui/actions/list-filter");

/**
 * Lets administrators choose or make the filter of a list widget where the list is shown. Everybody sees the list
 * change.
 */
export function useSavedFilter({ filterTarget, widgetConfig }: Needed) {
  const dispatch: AppDispatch = useDispatch();
  const isAdministrator = useSelector(({ auth }: StoreState) =>
    Boolean(auth.get("isAdmin") || auth.get("isKorvessaAdmin")),
  );
  const [isOpen, setIsOpen] = useState(false);
  const [isNew, setIsNew] = useState(false);
  const widgetConfigId = widgetConfig?._id;
  const canEdit = isAdministrator && Boolean(filterTarget && widgetConfigId);
  const { filters, own } = useTracker(() => {
    if (!canEdit || !widgetConfigId) return { filters: [], own: undefined };
    const saved = getCollection(COLLECTIONS_NAMES.FILTERS);
    return {
      filters: saved.find({ target: filterTarget }, { sort: { name: 1 } }).fetch(),
      own: saved.findByWidgetConfigId(widgetConfigId).fetch()[0],
    };
  }, [canEdit, filterTarget, widgetConfigId]);

  const widget = { _id: widgetConfigId };
  const save = async (values: FilterValues): Promise<unknown> => {
    const { saveListFilterDispatcher } = await loadActions();
    const done = (): void => setIsNew(false);
    return saveListFilterDispatcher(filterTarget, widget, undefined, undefined, dispatch, done)(values);
  };
  const unset = (): void => {
    setIsNew(false);
    if (own)
      void loadActions().then(({ unsetListFilterAction }) =>
        unsetListFilterAction(widget, undefined, undefined, dispatch),
      );
  };
  const choose = (choice: FilterChoice): void => {
    if (choice === null) unset();
    else if (isSaved(choice)) void save({ ...pick(choice, SAVED), disjunctive: Boolean(choice.disjunctive) });
    else setIsNew(true);
  };
  const close = (): void => {
    setIsNew(false);
    setIsOpen(false);
  };
  const filter: ListFilterProps = {
    filters,
    filter: isNew ? {} : own,
    handleListFilterSelectChange: choose,
    onSaveFilter: save,
    onUnsetFilter: unset,
    onCancelFilter: close,
  };
  return { canEdit, isOpen: canEdit && isOpen, toggle: () => (isOpen ? close() : setIsOpen(true)), filter };
}
