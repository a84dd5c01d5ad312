/*
 * Subscribes to the links that the widget's configuration lists and hands the records to the view.
 * As long as the configuration is missing or the subscription is not ready, nothing is passed on,
 * so the view does not see a list that is still growing.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import LinksView from "korvessa-ui/components/widgets/links/links";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{ widgetConfig?: WidgetConfigOf<"Links"> | undefined }>;
type Added = Readonly<{ links: readonly Collections["links"]["record"][] }>;

/** Brings the links in the order of the configuration; those that are gone are left out. */
const withLinks = composeWithTracker(
  ({ widgetConfig }: Needed, onData: OnData<Added>) => {
    if (!widgetConfig) return;
    const ids = widgetConfig.linkIds ?? [];
    if (!subscribe("linksByIds", { ids }).ready()) return;
    const links = getCollection(COLLECTIONS_NAMES.LINKS);
    // Looking up id by id keeps the order of the configuration. A missing record becomes an empty
    // array, which `flatMap` drops: [a, b, c] without b gives a and c.
    onData(null, { links: ids.flatMap((id) => links.findOne(id) ?? []) });
  },
  { propsToWatch: ["widgetConfig"] },
  { composerName: "linksTrackerMapper" },
);

export default compose(widget("Links"), withLinks)(LinksView);
