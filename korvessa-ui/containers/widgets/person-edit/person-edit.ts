import PersonEdit from "korvessa-ui/components/widgets/person-edit/person-edit";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { returnToAware } from "korvessa-ui/composers/return-to-aware/return-to-aware";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import { widgetConfigsbySystemPageAndAttributeTypes } from "korvessa-ui/containers/helpers/widget-configs/by-system-page-and-types";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";

/** The signed-in member's own page. */
export default compose(
  withWidgetData({ widgetComponentName: "PersonEdit" }),
  withAppRouter(),
  returnToAware({ rootPath: "/" }),
  communityAware(),
  attributesByCollectionName({ collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES }),
  currentPersonAware(),
  widgetConfigsbySystemPageAndAttributeTypes({
    propName: "attributeWidgetConfigs",
    systemPageType: TYPES.ATTENDEE_DETAILS,
  }),
)(PersonEdit);
