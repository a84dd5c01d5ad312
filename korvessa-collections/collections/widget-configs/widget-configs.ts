/*
 * Stores widgets as documents that form trees, and keeps what depends on a tree in step with each
 * write. The overrides of add, write and erase settle options and selector first; the hooks then
 * complete or rename what is written, and afterwards bring counts, root lists, image marks and
 * roles up to date. What a later hook must know from before the write travels in the context, such
 * as the moves and the removed documents. Upkeep that depends on other widgets runs on the server.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Document, FieldChoice, Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks, {
  type WriteContext,
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeRemove,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { isForVisitors } from "korvessa-collections/collections/pages/closed";
import { concernsAccess, followAccess } from "korvessa-collections/collections/permissions/access-roles";
import {
  createCustomLayoutSection,
  removeCustomLayoutSection,
} from "korvessa-collections/collections/widget-configs/custom-sections";
import { getCustomRoleNames } from "korvessa-collections/collections/widget-configs/helper";
import { withoutKeptLayouts } from "korvessa-collections/collections/widget-configs/kept-layouts";
import { followMove, type Move, movesBy } from "korvessa-collections/collections/widget-configs/moves";
import { completeWidget, withDefaults } from "korvessa-collections/collections/widget-configs/new-widget";
import {
  addToGroup,
  addToPage,
  duplicate,
  insertFromBlueprint,
} from "korvessa-collections/collections/widget-configs/placing";
import {
  addToRootDependencies,
  removeFromRootDependencies,
  updateContentCount,
  updateFromRootDependencies,
  updateMessageWidgetsWithForum,
  updateRelatedImage,
} from "korvessa-collections/collections/widget-configs/util";
import { getWidgetName } from "korvessa-collections/collections/widget-configs/widget-name";
import { mix } from "korvessa-collections/helpers/mix";
import WidgetConfig from "korvessa-collections/models/widget-config";
import * as widgetConfigsQueries from "korvessa-collections/query-builders/widget-configs";
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import * as widgetSchemas from "korvessa-schema/models/widget-configs";
import { ASSOCIATION_OPTION } from "korvessa-utilities/constants/associations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import widgets from "korvessa-utilities/constants/widgets";
import { omit, pick, pickBy } from "korvessa-vendor/lodash";

/** The widgets of all pages, as trees. */
class WidgetConfigsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.WIDGET_CONFIGS,
    schema: widgetConfigSchema,
    kinds: Object.entries(widgetSchemas).map(([type, schema]) => [
      type === widgets.PHOTO_CAROUSEL || type === widgets.PHOTO_FLAT
        ? { widgetType: widgets.PHOTO, photoType: type }
        : { widgetType: type },
      schema,
    ]),
    record: WidgetConfig,
    associations: {
      styleSetting: { collection: COLLECTIONS_NAMES.STYLE_SETTINGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      page: COLLECTIONS_NAMES.PAGES,
      parent: COLLECTIONS_NAMES.WIDGET_CONFIGS,
      children: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      header: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      sidebar: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      footer: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      stickyFooter: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      venueImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      heroImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      backgroundImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      image: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      images: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      links: { collection: COLLECTIONS_NAMES.LINKS, onRemove: ASSOCIATION_OPTION.CASCADE },
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(widgetConfigsQueries),
  persistable,
  emitEvent,
) {
  /**
   * These fields are set once the constructors of the mixins have run, so a mixin can't use them
   * while it is being constructed.
   */
  readonly getWidgetName = getWidgetName;
  readonly addToGroup = addToGroup;
  readonly addToPage = addToPage;
  readonly insertFromBlueprint = insertFromBlueprint;
  readonly duplicate = duplicate;
  readonly createCustomLayoutSection = createCustomLayoutSection;
  readonly removeCustomLayoutSection = removeCustomLayoutSection;

  protected override add(widget: NewDocument, options: WriteOptions): string {
    // The caller's options come last and win over those derived from the widget.
    return super.add(widget, { ...schemaOptions(widget), ...options });
  }

  protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
    // A modifier seldom repeats type, community and page, so they are read from a stored widget.
    // The first match speaks for all when several are updated.
    const [found] = this.table.find({ selector, limit: 1 });
    // For an upsert that matches nothing, the selector and $set together describe the widget to
    // come: {communityId: "c"} with {widgetType: "Text"} gives both fields. Without upsert the
    // value is falsy and adds no options.
    const widget = found ?? (options.upsert && { ...selector, ...modifier.$set });
    return super.write(selector, modifier, { ...(widget && schemaOptions(widget)), ...options });
  }

  /** Spares the layouts that must stay. What goes with its owner goes in any case. */
  protected override erase(selector: Selector, options: WriteOptions): number {
    // A caller that turns hooks off is not held back by the kept layouts either.
    if (options["noHooks"] || options["inverseAssoc"]) return super.erase(selector, options);
    const found = this.table.find({ selector });
    const leaving = withoutKeptLayouts(found);
    // With nothing to spare, the caller's own selector is used unchanged.
    if (leaving.length === found.length) return super.erase(selector, options);
    const ids = leaving.map(({ _id }) => _id);
    // Names the widgets that may go one by one. When all are kept the list is empty, which matches
    // nothing and gives 0. The community is carried over if the caller gave one.
    return super.erase({ ...pick(selector, "communityId"), _id: { $in: ids } }, options);
  }

  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    // The widget is completed first, so the hooks of the mixins already see its final fields.
    return super.beforeInsert(completeWidget(given), options, context);
  }

  override afterInsert(...[id, given, options, context]: AfterInsert): void {
    // Reads the widget back, since the upkeep needs it as stored and not as given. Away from the
    // server the loop has nothing to run on, but the hooks of the mixins still follow.
    for (const widget of isServer ? this.table.find({ selector: { _id: id } }) : []) {
      updateContentCount(widget, id);
      addToRootDependencies(widget);
      updateRelatedImage(widget);
      this.#followAccess([widget], given);
    }
    super.afterInsert(id, given, options, context);
  }

  override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
    // Skips the work of this class, while the mixins still get to see the modifier.
    if (options["skipHooks"]) return super.beforeUpdate(selector, given, options, context);
    const found = this.table.find({ selector: { _id: { $in: context.changedIds ?? [] } } });
    const { $set } = given;
    // Has to happen before the write, while the stored documents still show where the children
    // were; afterUpdate picks the moves up from the context.
    if ($set && isServer) context["moves"] = movesBy($set, found);
    // The name is worked out first, then the fields that the collection keeps itself are dropped,
    // then the forum fields are settled. A modifier without $set gets no name.
    const modifier = updateMessageWidgetsWithForum(
      updateFromRootDependencies($set ? { ...given, $set: named($set, found) } : given),
    );
    return super.beforeUpdate(selector, modifier, options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    // Here the mixins are left out too. The writes to a root's list set this option, so they end
    // here and don't start another round of upkeep.
    if (options["skipHooks"]) return;
    if (isServer) {
      // Moves are carried through before the widgets are read again, so the counts below are made
      // on the trees as they now stand.
      for (const move of movesIn(context)) followMove(move);
      const changed = this.table.find({ selector: { _id: { $in: context.changedIds ?? [] } } });
      for (const widget of changed) {
        updateContentCount(widget, widget._id);
        updateRelatedImage(widget);
        // An upsert may have created the widget, in which case its root has not heard of it. For
        // one already listed the call changes nothing.
        if (options.upsert) addToRootDependencies(widget);
      }
      // Roles are looked at only if the written fields bear on access, which spares ordinary edits
      // the work.
      if (concernsAccess(modifier.$set)) this.#followAccess(changed, modifier.$set ?? {});
    }
    super.afterUpdate(selector, modifier, options, result, context);
  }

  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // Must run before the removal, as the root is found through parents that are still stored.
    // Widgets that go along with their owner are passed over, because the owner's call takes the
    // ids of its whole tree out of the list.
    if (isServer && !options["inverseAssoc"])
      for (const widget of this.table.find({ selector })) removeFromRootDependencies(widget);
    return super.beforeRemove(selector, options, context);
  }

  /** The groups that held the removed widgets forget them. */
  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    const { removedItems: removed = [] } = context;
    const ids = { $in: removed.map(({ _id }) => _id) };
    const communityId = removed[0]?.["communityId"];
    // A plain update with hooks, so the groups that lose a child also get their counts renewed.
    // What went along with its owner needs none of this, since its holder is gone as well. The
    // community of the first removed widget is used for the whole update.
    if (removed.length > 0 && !options["inverseAssoc"])
      this.update({ childrenIds: ids }, { $pull: { childrenIds: ids } }, { multi: true, communityId });
    super.afterRemove(selector, options, result, context);
  }

  /** Of what is closed to visitors those hear who may see it, from their subscriptions. */
  override eventFieldsOf(widget: Document): FieldChoice | undefined {
    return isForVisitors(new WidgetConfig(widget)) ? super.eventFieldsOf(widget) : undefined;
  }

  /**
   * Takes the fields as the caller wrote them beside the stored widgets, so that a change of
   * access can be told from what was there before.
   */
  #followAccess(widgets: readonly Document[], written: Fields): void {
    followAccess(this, widgets, written, getCustomRoleNames);
  }
}

/** What comes with a widget belongs to its community and page. Without a type there is no schema for it. */
const schemaOptions = ({ communityId, pageId, widgetType }: Fields): WriteOptions => ({
  assocScope: pickBy({ communityId, pageId }),
  ...(!widgetType && { bypassCollection2: true }),
});

/** What is written, with the name that follows from it: several widgets keep theirs, a new one gets its defaults. */
function named($set: Fields, found: readonly Document[]): Fields {
  if (found.length > 1) return $set;
  const [widget] = found;
  // The new fields are laid over the stored ones before naming: {tagName: "div"} on a text that
  // reads "We open" still gives "We open". The result is spread last and so replaces a widgetName
  // in $set, unless the name is marked as custom, when nothing is returned. With no widget found,
  // the write is taken for an upsert that creates one, and the defaults go in without an _id.
  return widget
    ? { ...$set, ...getWidgetName({ ...widget, ...$set }) }
    : { ...omit(withDefaults($set), "_id"), ...getWidgetName($set) };
}

/**
 * The context may hold no moves, as after an update without $set, and then there is nothing to
 * follow.
 */
const movesIn = ({ moves }: WriteContext): readonly Move[] => (Array.isArray(moves) ? moves : []);

/**
 * Affects types alone. The helpers imported above reach this collection by name through the
 * registry, because importing it from here would make the modules depend on each other in a
 * circle.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    widgetConfigs: WidgetConfigsCollection;
  }
}

const WidgetConfigs = builder(WidgetConfigsCollection, COLLECTIONS_NAMES.WIDGET_CONFIGS);

export default WidgetConfigs;
