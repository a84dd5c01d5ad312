import {
  attributeDataTransform,
  attributePreviewDataTransform,
} from "korvessa-ui/containers/attribute/helpers";
import type { AttributeEntry } from "korvessa-ui/containers/attribute/helpers";
import attributesWithLabels from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import type { AttributesWithLabels } from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { ATTRIBUTE_TYPE_RATING } from "korvessa-utilities/constants/attribute-types";

export type AttributesData = Readonly<{ attributesData: readonly AttributeEntry[] }>;

type Owners = Readonly<{ profile?: object | null | undefined; meeting?: object | null | undefined }>;

type Options = Readonly<{
  collectionName: string;
  attributeOwnerProp?: keyof Owners;
  /** The group is drawn when all of it is there, so that what stands below does not jump. */
  shouldBlock?: boolean;
}>;

/** Adds what a record holds in the fields that its community has added. */
export const createAttributesComposer = ({
  collectionName,
  attributeOwnerProp,
  shouldBlock = false,
}: Options) => {
  const toEntry = attributeDataTransform({ attributeOwnerProp });
  return compose(
    attributesWithLabels({ collectionName, shouldBlock }),
    adds(
      "withAttributesData",
      ({ attributes, labels, profile, meeting }: AttributesWithLabels & Owners): AttributesData => ({
        attributesData: attributes
          .filter(({ hideFromAppForms }) => !hideFromAppForms)
          .map((attribute) => toEntry({ attribute, labels, profile, meeting })),
      }),
    ),
  );
};

const toPreviewEntry = attributePreviewDataTransform({
  label: "Attributes Group",
  attributeValue: "Attributes values here",
});

/** Makes up a group for the preview of a page. */
export const attributesPreviewDataTransform = <Given extends object>(
  props: Given,
): Given & AttributesData => ({
  ...props,
  attributesData: [toPreviewEntry(props)],
});

/** Whether there is something to show. Stars are shown even if nobody has given any. */
export const filterFilledAttributes = ({ attribute, attributeValue }: AttributeEntry): boolean =>
  attribute?.type === ATTRIBUTE_TYPE_RATING ||
  (Array.isArray(attributeValue) ? attributeValue.length > 0 : Boolean(attributeValue));

const preview = adds("withPreviewAttributes", (props: object): AttributesData => ({
  attributesData: attributesPreviewDataTransform(props).attributesData,
}));

/** Brings the group of a page's own record, and made up attributes to the preview of a page that shows none. */
export const attributesByContext = <Needed extends object>(data: Composer<AttributesData, Needed>) =>
  withDataByContext(preview, data);
