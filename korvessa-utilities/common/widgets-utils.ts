import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { callOperation, memberOf, textOf, textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { lowerFirst } from "korvessa-vendor/lodash";

const childrenOf = (widget: unknown): readonly string[] => textsIn(memberOf(widget, "childrenIds"));

export const WidgetUtils = {
  /** The ids of a widget and of all that it holds, each before its children. Empty when there is none. */
  getChildrenTreeIds(widgetConfigId: string): string[] {
    const ids = new Set<string>();
    const add = (id: string): void => {
      if (ids.has(id)) return;
      const widget = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(id);
      if (!widget) return;
      ids.add(id);
      childrenOf(widget).forEach(add);
    };
    add(widgetConfigId);
    return [...ids];
  },

  /** Further fields for new widgets of a type: what the member "heroSelectorObject" gives for a "Hero". */
  getSelectorObject(widgetType: string): unknown {
    const name = `${lowerFirst(widgetType)}SelectorObject`;
    return Object.hasOwn(WidgetUtils, name) ? callOperation(WidgetUtils, name) : undefined;
  },
};

/** The `type` of the style settings that belong to widgets of a type. */
export const generateWidgetStyleType = <const Type extends string>(widgetType: Type): `${Type}Widget` =>
  `${widgetType}Widget`;

/** Stored documents as they are, also where readers of the collection get records. */
const documentsOf = (collectionName: string, selector: Selector): readonly Document[] =>
  getCollection(collectionName).table.find({ selector });

type WidgetAncestor = Readonly<{
  _id: string;
  widgetType: string | undefined;
  childrenIds: readonly string[];
  parentId: string | undefined;
}>;

/** All that hold a widget, however far above it. */
function findAncestors(widgetId: string): ReadonlyMap<string, WidgetAncestor> {
  const ancestors = new Map<string, WidgetAncestor>();
  let held: readonly string[] = [widgetId];
  while (held.length > 0) {
    const holders = documentsOf(COLLECTIONS_NAMES.WIDGET_CONFIGS, { childrenIds: { $in: held } });
    const added = holders.filter(({ _id }) => !ancestors.has(_id));
    for (const widget of added) {
      ancestors.set(widget._id, {
        _id: widget._id,
        widgetType: textOf(widget, "widgetType"),
        childrenIds: childrenOf(widget),
        parentId: textOf(widget, "parentId"),
      });
    }
    held = added.map(({ _id }) => _id);
  }
  return ancestors;
}

/** The way down from the root of the layouts, without the root itself. */
function chainOf(ancestors: ReadonlyMap<string, WidgetAncestor>): readonly WidgetAncestor[] {
  const root = [...ancestors.values()].find(({ widgetType }) => widgetType === WIDGETS.LAYOUTS);
  const chain = new Set<WidgetAncestor>();
  const follow = ({ childrenIds }: WidgetAncestor): void => {
    for (const id of childrenIds) {
      const child = ancestors.get(id);
      if (!child || chain.has(child)) continue;
      chain.add(child);
      follow(child);
    }
  };
  if (root) follow(root);
  return [...chain];
}

export type WidgetWithAncestors = Document & Readonly<{ ancestors: readonly WidgetAncestor[] }>;

/**
 * The widgets of a community that match, each with the widgets around it from the outside in. A widget with
 * several children comes once for each of them, with that child's id as its `childrenIds`. Server only.
 */
export function getWidgetConfigWithAncestors(
  communityId: string,
  selector: Selector,
): readonly WidgetWithAncestors[] {
  return documentsOf(COLLECTIONS_NAMES.WIDGET_CONFIGS, { $and: [selector, { communityId }] }).flatMap(
    (widget) => {
      const ancestors = chainOf(findAncestors(widget._id));
      const children = childrenOf(widget);
      if (children.length === 0) return [{ ...widget, ancestors }];
      return children.map((childrenIds) => ({ ...widget, childrenIds, ancestors }));
    },
  );
}

/** The headers and menus of a community that have links, each with its links. Server only. */
export function getDesktopNavigationWidgetWithNavLinks(
  communityId: string,
): readonly (Document & Readonly<{ navLinks: readonly Document[] }>)[] {
  const widgetType = { $in: [WIDGETS.DESKTOP_HEADER, WIDGETS.NAVIGATION] };
  return documentsOf(COLLECTIONS_NAMES.WIDGET_CONFIGS, { communityId, widgetType })
    .map((widget) => ({
      ...widget,
      navLinks: documentsOf(COLLECTIONS_NAMES.NAV_LINKS, { widgetConfigId: widget._id }),
    }))
    .filter(({ navLinks }) => navLinks.length > 0);
}
