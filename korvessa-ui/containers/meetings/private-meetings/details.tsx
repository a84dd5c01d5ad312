import { DetailsForm } from "korvessa-ui/components/meetings/private-meetings/details-form";
import type { DetailsFormProps } from "korvessa-ui/components/meetings/private-meetings/details-form";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import { widgetConfigsbySystemPageAndAttributeTypes } from "korvessa-ui/containers/helpers/widget-configs/by-system-page-and-types";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";

/** Brings the fields that members fill in for a private meeting, and the widgets that show them on its page. */
export const detailsData = compose(
  communityAware(),
  widgetConfigsbySystemPageAndAttributeTypes({
    propName: "attributeWidgetConfigs",
    systemPageType: TYPES.MEETINGS_PRIVATE_DETAILS,
  }),
  attributesByCollectionName({
    collectionName: COLLECTIONS_NAMES.MEETINGS,
    isEditable: true,
    isUsedForPrivateItems: true,
  }),
);

/** The last step of the form for a private meeting. */
export const Details = detailsData(function Details(props: DetailsFormProps) {
  const { styleName } = props;
  return (
    <div {...styleName("form")}>
      <DetailsForm {...props} />
    </div>
  );
});
