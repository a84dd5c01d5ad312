import { type DocumentOf, Id, oneOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag, text } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { virtual } from "korvessa-schema/utils/custom";
import {
  ATTRIBUTE_TYPE_BOOLEAN_WITH_NULL,
  ATTRIBUTE_TYPE_STRING_ARRAY,
  ATTRIBUTE_TYPES,
  COLLECTION_NAMES,
} from "korvessa-utilities/constants/attribute-types";
import { LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import { SURVEY_CHART_TYPES, SURVEY_RESULT_TYPES } from "korvessa-utilities/constants/surveys";
import { valuesOf } from "korvessa-utilities/constants/table";

/** Describes a field that a community has given to its people, organisations, meetings or answers. */
const attributeSchema = schema(
  {
    collectionName: { type: String, allowedValues: COLLECTION_NAMES },
    /** The field under which records keep the value. Labels need none: records keep them in `labelsIds`. */
    name: text,
    label: text,
    type: {
      type: String,
      optional: true,
      allowedValues: [...ATTRIBUTE_TYPES, ATTRIBUTE_TYPE_BOOLEAN_WITH_NULL, ATTRIBUTE_TYPE_STRING_ARRAY],
    },
    /** The section of forms in which the field stands. */
    group: text,
    position: { type: Number, optional: true },
    surveyId: { ...Id, optional: true },
    systemAttribute: flag,
    hasFixedPosition: flag,
    isVisible: flag,

    optional: flag,
    defaultValue: { type: oneOf(String, Number, Boolean, Date, Array), optional: true },
    "defaultValue.$": String,

    isSortable: flag,
    isFilterable: flag,
    isAdminFilterable: flag,
    filterType: { type: String, optional: true, allowedValues: valuesOf(LIST_FILTER_TYPES) },
    isSortAlphaOnFilter: flag,
    isSearchable: flag,
    /** Members may change the value. */
    isEditable: flag,
    isUsedForPrivateItems: flag,
    isForGroupingAndSorting: flag,
    isVisibleAppExport: flag,
    /** The account's communities keep the value equal. */
    isSynchronizable: flag,
    isCardHidden: flag,

    hideFromAppForms: flag,
    hideTitleFromAppForms: flag,
    displayAsButton: flag,
    displayName: text,
    /** Only members who are signed in see the value. */
    displaySignedInUsers: flag,
    helpText: text,

    labelSetId: { ...Id, optional: true },
    suggestedLabelsIds: { type: Array, optional: true },
    "suggestedLabelsIds.$": Id,
    allowMultiple: flag,
    isEnabledForCustomLabels: flag,
    isColorCoding: flag,
    /** The labels act as permission roles. */
    isUsedForPermissions: flag,
    isRibbons: flag,
    isLabelFilled: flag,

    /** The first link of a record becomes its outside profile. */
    isEnabledAsExternalLink: flag,
    targetBlank: flag,
    nativeTargetExternal: flag,
    shouldEncrypt: flag,

    ratingCount: { type: Number, optional: true },
    ratingIconType: text,
    ratingIconSize: text,
    ratingAllowHalfValue: flag,

    chartType: { type: String, optional: true, allowedValues: valuesOf(SURVEY_CHART_TYPES) },
    resultType: { type: String, optional: true, allowedValues: valuesOf(SURVEY_RESULT_TYPES) },

    /** Ask the collection for the defaults of these types. */
    isRating: { ...flag, ...virtual() },
    isBoolean: { ...flag, ...virtual() },
  },
  "everyone",
)
  .extend(timestamps)
  .extend(communityOwned());

export type Attribute = DocumentOf<typeof attributeSchema>;

export default attributeSchema;
