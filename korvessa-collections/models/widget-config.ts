import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import {
  type CopiedIds,
  type Copy,
  copyOfWidget,
} from "korvessa-collections/collections/widget-configs/copy";
import hasRoles from "korvessa-collections/models/mixins/has-roles";
import hasRoute from "korvessa-collections/models/mixins/has-route";
import { collectedRecordOf } from "korvessa-collections/models/record";
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Every widget with what only some types have, as far as it concerns the tree. */
class Widget extends collectedRecordOf(widgetConfigSchema) {
  declare childrenIds?: string[] | undefined;
  declare rolesIds?: string[] | undefined;
}

/** A widget on a page and how it is set up. */
export default class WidgetConfig extends mix(Widget, hasRoles(), hasRoute()) {
  getParent(): WidgetConfig | undefined {
    return this.parentId ? getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(this.parentId) : undefined;
  }

  /** In the order in which they are shown. */
  getChildren(): WidgetConfig[] {
    const { childrenIds = [] } = this;
    if (childrenIds.length === 0) return [];
    const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
    const children = widgets.find({ _id: { $in: childrenIds } }).fetch();
    return childrenIds.flatMap((id) => children.find(({ _id }) => _id === id) ?? []);
  }

  /** A copy to insert, with copies of all that the widget holds. `ids` learns which copy stands for what. */
  duplicate(ids: CopiedIds = new Map()): Copy {
    return copyOfWidget(this._id, ids);
  }

  /** A widget to insert that is made after this one. */
  buildFromBlueprint(ids?: CopiedIds): Copy {
    const fromBlueprint = this.fromBlueprint ?? this.widgetName;
    return { ...this.duplicate(ids), isBlueprint: undefined, fromBlueprint };
  }
}
