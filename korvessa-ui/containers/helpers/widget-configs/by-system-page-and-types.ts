/*
 * Finds a community's attribute widgets in the browser's collections, without a subscription, and
 * passes them on under a property whose name the caller can choose. The page is looked up first,
 * since its id decides how wide the widget query is.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { ATTRIBUTE_KIND } from "korvessa-utilities/constants/widgets";

type Options<Prop> = Readonly<{ propName?: Prop; systemPageType: SystemPageType }>;

/**
 * Adds the widgets by which a system page shows attributes; of a community without the page those of all its pages.
 * They are here already: pages come with their widgets.
 */
export function widgetConfigsbySystemPageAndAttributeTypes<const Prop extends string = "widgetConfigs">(
  options: Options<Prop>,
): Composer<Readonly<Partial<Record<Prop, RecordIn<"widgetConfigs">[]>>>, CommunityProps>;
/**
 * The looser signature is for the body only; callers see the overload above, which ties the
 * property's name to `Prop`.
 */
export function widgetConfigsbySystemPageAndAttributeTypes({
  propName = "widgetConfigs",
  systemPageType,
}: Options<string>) {
  return composeWhileDrawn(
    ({ communityId }: CommunityProps, onData: OnData<object>) => {
      // Here the property is missing, not an empty list.
      if (!communityId) return onData(null, {});
      const page = getCollection(COLLECTIONS_NAMES.PAGES).findOne({ communityId, systemPageType });
      // With a page "p1" the terms include `pageId` "p1"; without one the key is left out, which
      // widens the query to the whole community.
      const found = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findBy("types", {
        widgetTypes: [...ATTRIBUTE_KIND],
        communityId,
        ...(page && { pageId: page._id }),
      });
      onData(null, { [propName]: found.fetch() });
    },
    { propsToWatch: ["communityId"] },
    { composerName: "byAttributeIdsTrackerMapper" },
  );
}

export default widgetConfigsbySystemPageAndAttributeTypes;
