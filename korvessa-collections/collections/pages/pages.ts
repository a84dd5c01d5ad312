/*
 * Keeps pages in step with what hangs on them: content widgets, roles, routes and menu links. An
 * insert passes `add` and `beforeInsert`, which see to an id and to content, and `afterInsert`,
 * which settles the roles and then, on the server, the address. Updates and removals have hooks of
 * the same kind, which leave the work to the helpers beside this collection. The hooks end in
 * `super`, so those of the mixins still run.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Document, FieldChoice, Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { newDocumentId } from "korvessa-platform/methods/document-ids";
import { addAddress, changeAddress } from "korvessa-collections/collections/pages/addresses";
import { clearUpAfterPage } from "korvessa-collections/collections/pages/clear-up";
import { mayOpen } from "korvessa-collections/collections/pages/closed";
import { configOf, getCustomRoleNames } from "korvessa-collections/collections/pages/helpers";
import { concernsAccess, followAccess } from "korvessa-collections/collections/permissions/access-roles";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeInsert,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Page from "korvessa-collections/models/page";
import { Content } from "korvessa-collections/obj-factories/widget-configs/defaults/group-columns/group-columns";
import * as pagesQueries from "korvessa-collections/query-builders/pages";
import pageSchema from "korvessa-schema/models/page";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The pages of a community's sites. */
class PagesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.PAGES,
    schema: pageSchema,
    record: Page,
    associations: {
      roles: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      site: COLLECTIONS_NAMES.SITES,
      content: COLLECTIONS_NAMES.WIDGET_CONFIGS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(pagesQueries),
  persistable,
  emitEvent,
) {
  /** Widgets that come with a page belong to it. */
  protected override add(given: NewDocument, options: WriteOptions): string {
    // The id is settled here already, because the scope for the widgets needs it. An `_id` that
    // the caller gives is kept.
    const { _id: pageId = newDocumentId(this._name), communityId } = given;
    return super.add({ ...given, _id: pageId }, { assocScope: { communityId, pageId }, ...options });
  }

  /**
   * Gives widgets written as `content` the same scope as `add` does. The page is looked up only if
   * the modifier sets content; otherwise, or if nothing matches, no scope is added. Since
   * `options` is spread last, a scope from the caller wins.
   */
  protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
    const [page] = modifier.$set?.["content"] ? this.table.find({ selector, limit: 1 }) : [];
    const assocScope = page && { communityId: page["communityId"], pageId: page._id };
    return super.write(selector, modifier, { ...(assocScope && { assocScope }), ...options });
  }

  /** Without content there would be no place for its widgets. */
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    const { _id: pageId, communityId } = given;
    // Either widgets or the id of an existing one will do; the default is built only if both are
    // absent.
    const hasContent = Boolean(given["content"] || given["contentId"]);
    const content = hasContent ? {} : { content: Content.build({}, { scope: { communityId, pageId } }) };
    return super.beforeInsert({ ...given, ...content }, options, context);
  }

  /**
   * `page` is what was written, and `addAddress` reads `route` and `_addNavLinks` from it. The
   * page is read back only after its roles are settled.
   */
  override afterInsert(...[id, page, options, context]: AfterInsert): void {
    this.#followAccess([id], page);
    const stored = this.findOne(id);
    if (isServer && stored) addAddress(stored, page);
    super.afterInsert(id, page, options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    const { $set = {} } = modifier;
    // The hook goes by the changed ids and not by the selector, which may no longer match the
    // pages once they are updated. Without ids nothing is done for roles or addresses.
    const { changedIds = [] } = context;
    // Roles are worked out from the page's type as well as its mode, so a change of either type
    // field counts too.
    if (concernsAccess($set, "systemPageType", "presetPageType")) this.#followAccess(changedIds, $set);
    if (isServer && "route" in $set)
      for (const page of this.find({ _id: { $in: changedIds } }).fetch()) changeAddress(page, $set);
    super.afterUpdate(selector, modifier, options, result, context);
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    // The removed documents come from the context, as the collection no longer holds them.
    for (const page of context.removedItems ?? []) clearUpAfterPage(page);
    super.afterRemove(selector, options, result, context);
  }

  /** Of a closed page those hear who may open it, from their subscriptions. */
  override eventFieldsOf(page: Document): FieldChoice | undefined {
    // `mayOpen` is asked without a source, that is, for a visitor. If a visitor may not open the
    // page, the answer is undefined instead of a choice of fields.
    return mayOpen(new Page(page)) ? super.eventFieldsOf(page) : undefined;
  }

  /** A new page has the roles of its type, unless its maker names others. */
  #followAccess(ids: readonly string[], written: Fields): void {
    // The type's roles are passed as if chosen, so that `getCustomRoleNames` does not add the
    // general page role. A page of the meetings type thus gets just "meetings-public-list" in the
    // default mode. A page without a type has no such roles, the list falls back to empty, and the
    // result is "page".
    followAccess(this, this.table.find({ selector: { _id: { $in: ids } } }), written, (page, chosen) =>
      getCustomRoleNames(page, chosen ?? configOf(page)?.roles),
    );
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    pages: PagesCollection;
  }
}

const Pages = builder(PagesCollection, COLLECTIONS_NAMES.PAGES);

export default Pages;
