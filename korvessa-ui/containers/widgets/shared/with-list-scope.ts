import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { ATTRIBUTE_TYPE_LABELS_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { CONFIGS } from "korvessa-utilities/constants/preset-pages";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{
    page?: Pick<RecordIn<"pages">, "presetPageType" | "rolesIds"> | undefined;
    widgetConfigFilter?: Pick<RecordIn<"filters">, "searchBy" | "disjunctive"> | undefined;
  }>;

type Added = Readonly<{ withinSearchBy?: readonly SearchTerm[] }>;

/** No label has this id: before a community has made the label, nobody carries it. */
const NO_LABEL = "none";

/** The label that all records on a page such as "Speakers" carry. */
function findLabelRole({ page }: Needed) {
  const roles = page?.presetPageType ? CONFIGS[page.presetPageType].roles : [];
  return roles.flatMap((role) => (typeof role === "object" && "labelName" in role ? role : []))[0];
}

/** The same label after somebody has given it another name: the page keeps the role of those who carry it. */
function findRenamedLabelId({ page }: Needed): string | undefined {
  const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
  return roles.findOne({ _id: { $in: page?.rolesIds ?? [] }, labelId: { $ne: null } })?.labelId;
}

/**
 * Says among which records a list widget searches: those of its saved filter, and on the pages "Speakers" and
 * "Exhibitors" only those who are some.
 */
export const withListScope = () =>
  composeWithTracker(
    (props: Needed, onData: OnData<Added>) => {
      const { communityId, widgetConfigFilter: filter } = props;
      const disjunctive = Boolean(filter?.disjunctive);
      const saved = (filter?.searchBy ?? []).map((term) => ({ ...term, disjunctive }));
      const role = findLabelRole(props);
      if (!role) return onData(null, saved.length > 0 ? { withinSearchBy: saved } : {});

      const { labelName: name, collectionName } = role;
      const isLoading = subscribe("profiles/attributes#byCollectionName(withLabelSetsLabels)", {
        collectionName,
        communityId,
        ignoreNames: [],
      }).isLoading();
      const label = getCollection(COLLECTIONS_NAMES.LABELS).findOne({ collectionName, name });
      if (!label && isLoading) return undefined;
      const carrying = {
        field: ATTRIBUTE_TYPE_LABELS_FIELD,
        comparator: COMPARATOR_OPERATOR.ANY_IN_ARRAY,
        value: [label?._id ?? findRenamedLabelId(props) ?? NO_LABEL],
      };
      return onData(null, { withinSearchBy: [...saved, carrying] });
    },
    { propsToWatch: ["communityId", "page", "widgetConfigFilter"] },
    { composerName: "withListScope" },
  );
