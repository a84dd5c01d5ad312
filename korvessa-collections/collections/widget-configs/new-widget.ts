/*
 * Fills in a new widget before it is stored. Values given by the caller come first, then the
 * defaults built by the factory of its type, then the type's selector fields and last a name; a
 * mapper for the type, if there is one, gets the completed result.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Fields } from "korvessa-platform/ejson";
import { isFields } from "korvessa-platform/ejson";
import { linkToForum } from "korvessa-collections/collections/widget-configs/message-widgets";
import { widgets } from "korvessa-collections/collections/widget-configs/tree";
import { getWidgetName } from "korvessa-collections/collections/widget-configs/widget-name";
import * as factories from "korvessa-collections/obj-factories/widget-configs/defaults";
import * as schemas from "korvessa-schema/models/widget-configs";
import { linksOf } from "korvessa-schema/utils/associations";
import { textOf } from "korvessa-utilities/common/operation";
import { WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { defaults, omit, pickBy } from "korvessa-vendor/lodash";
import type { Factory } from "korvessa-vendor/factory";

const factoryByName: ReadonlyMap<unknown, Factory> = new Map(Object.entries(factories));

/** What a type needs besides its defaults. */
export const BEFORE_INSERT_MAPPERS: Readonly<Record<string, (widget: NewDocument) => NewDocument>> = {
  [WIDGETS.MESSAGES_LIST]: linkToForum,
};

/** The defaults of a widget's type, without records in the place of those to which it refers already. */
function defaultsFor(widget: NewDocument): Fields {
  const { _id, widgetType, photoType, communityId, pageId } = widget;
  // `photoType` picks the factory before `widgetType` does; a name without a factory falls back to
  // the general one.
  const factory = factoryByName.get(photoType ?? widgetType) ?? factories.WidgetConfig;
  const scope = pickBy({ communityId, pageId });
  const built = factory.build(pickBy({ widgetType }), { scope, ...(_id && { _id }) });
  const schema = widgets().schemaOf({ ...built, ...widget });
  const given = (schema ? linksOf(schema) : []).filter(
    ({ name, idField }) => widget[name] !== undefined || widget[idField] !== undefined,
  );
  // A link counts as given by either its name or its id field, and both are dropped from the
  // defaults. A widget with only the id thus gets no newly built record beside it.
  return omit(
    built,
    given.flatMap(({ name, idField }) => [name, idField]),
  );
}

/**
 * Fills only what is undefined, so a given null stays. The spread matters because `defaults`
 * writes into its first argument.
 */
export const withDefaults = (widget: NewDocument): NewDocument =>
  defaults({ ...widget }, defaultsFor(widget));

/** A new widget as it is stored: with all that its maker has left to its type. */
export function completeWidget(given: NewDocument): NewDocument {
  const widgetType = textOf(given, "widgetType") ?? "";
  // An empty type passes this check; an unknown one stops here, before anything is built.
  if (widgetType && !Object.hasOwn(schemas, widgetType))
    throw new Error(`No WidgetConfig defined for "${widgetType}".`);
  const widget = withDefaults(given);
  const further = WidgetUtils.getSelectorObject(widgetType);
  const complete = defaults(widget, isFields(further) && further, getWidgetName(widget));
  return BEFORE_INSERT_MAPPERS[widgetType]?.(complete) ?? complete;
}
