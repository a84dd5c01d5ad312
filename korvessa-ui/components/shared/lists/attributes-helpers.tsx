import { LabelName } from "korvessa-ui/components/shared/lists/label-name";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { compare } from "korvessa-utilities/common/compare";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import {
  ATTRIBUTE_TYPE_DATE,
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_LABELS_FIELD,
} from "korvessa-utilities/constants/attribute-types";
import { LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import type { ComponentType, ReactNode } from "korvessa-vendor/react";

type Text = string | null | undefined;
type Flag = boolean | null | undefined;

/** One choice of a filter. */
export type FilterOption = Readonly<{ label: ReactNode; value: string }>;

/** How the two answers to a question are called. */
export type BooleanTexts = Readonly<{ trueLabel?: string | undefined; falseLabel?: string | undefined }>;

/** Something by which a list is searched or sorted: a field that the community has added, or one of the list's own. */
export type ListAttribute = Readonly<{
  _id?: Text;
  name?: Text;
  key?: Text;
  label?: Text;
  labelSearch?: Text;
  type?: Text;
  filterType?: Text;
  comparator?: Text;
  elemMatch?: SearchTerm["elemMatch"] | null;
  options?: readonly FilterOption[] | BooleanTexts | null;
  labelSetId?: Text;
  communityId?: Text;
  isFilterable?: Flag;
  isAdminFilterable?: Flag;
  isSortable?: Flag;
  isSortAlphaOnFilter?: Flag;
  /** A record may have several of the labels. */
  allowMultiple?: Flag;
}>;

/** A label as the value of a saved filter's rule. */
type RuleOption = Readonly<{
  _id: string;
  key: string;
  labelKey: Text;
  isSystem: boolean;
  text: string;
}>;

export type MappedAttribute = ListAttribute &
  Readonly<{
    /** The field of the records in which the filter looks. */
    field?: Text;
    labelSet?: LabelSet;
    listFilterBuilderRuleOptions?: readonly RuleOption[];
    component?: ComponentType<{ name: string; color?: Text }>;
  }>;

type Label = Pick<RecordIn<"labels">, "_id" | "key" | "name" | "color" | "isSystem" | "usedCount">;
export type LabelSet = Readonly<{
  _id: string;
  key?: Text;
  getLabels: (selector?: Readonly<{ communityId?: string }>) => Label[];
}>;

const ofCommunity = (communityId: Text) => (communityId ? { communityId } : {});

/** The choices of a set of labels: by their names, or those first that are used most. */
export function getOptionsFromLabelsAndAttribute({
  labels,
  attribute,
}: Readonly<{ labels: Label[]; attribute: Pick<ListAttribute, "isSortAlphaOnFilter"> }>): FilterOption[] {
  labels.sort((one, other) =>
    attribute.isSortAlphaOnFilter ? compare(one.name, other.name) : compare(other.usedCount, one.usedCount),
  );
  return labels.map(({ _id, name, color }) => ({
    label: <LabelName name={name} color={color} />,
    value: _id,
  }));
}

function mapLabels(attribute: ListAttribute, labelSet: LabelSet): MappedAttribute {
  const labels = labelSet.getLabels(ofCommunity(attribute.communityId));
  return {
    ...attribute,
    listFilterBuilderRuleOptions: labels.map(({ _id, key, name, isSystem = false }) => ({
      _id,
      key: _id,
      labelKey: key,
      isSystem,
      text: name,
    })),
    options: getOptionsFromLabelsAndAttribute({ labels, attribute }),
    key: labelSet.key,
    field: ATTRIBUTE_TYPE_LABELS_FIELD,
    type: "String",
    filterType: LIST_FILTER_TYPES.LIST,
    labelSet,
    component: LabelName,
  };
}

/** No text is found in dates: unless an attribute says otherwise, people are asked whether there is one. */
const filterTypeOf = ({ type, filterType }: ListAttribute): Text =>
  filterType || (type === ATTRIBUTE_TYPE_DATE ? LIST_FILTER_TYPES.DATE : filterType);

/** An attribute as search terms name it. One of labels stays as it is until its set has arrived. */
export function mapAttribute(attribute: ListAttribute, labelSets: readonly LabelSet[]): MappedAttribute {
  if (attribute.type !== ATTRIBUTE_TYPE_LABELS)
    return {
      ...attribute,
      key: attribute.name,
      field: attribute.name,
      filterType: filterTypeOf(attribute),
    };
  const labelSet = labelSets.find(({ _id }) => _id === attribute.labelSetId);
  return labelSet ? mapLabels(attribute, labelSet) : attribute;
}

export const mapAttributes = (
  attributes: readonly (ListAttribute | null | undefined)[],
  labelSets: readonly LabelSet[],
): MappedAttribute[] =>
  attributes.flatMap((attribute) => (attribute ? mapAttribute(attribute, labelSets) : []));
