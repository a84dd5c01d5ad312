/*
 * Draws a row of columns and decides whether its content may be seen. Content that is open to
 * everybody is drawn directly; guarded content goes through an inner component that knows the
 * current profile and asks the permissions. The view around the content is drawn in both cases.
 * The same check is exported for use without drawing.
 */
import { isGuarded } from "korvessa-collections/collections/pages/closed";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import GroupColumnsView from "korvessa-ui/components/widgets/group-columns/group-columns";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { markup } from "korvessa-ui/composers/markup/markup";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS } from "korvessa-utilities/constants/permissions";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import type { ComponentProps, PropsWithChildren } from "korvessa-vendor/react";

type Seen = Readonly<{
  communityId: string | null | undefined;
  /** Nothing for a visitor. */
  profile?: CurrentProfile;
  widgetConfig: Collections["widgetConfigs"]["record"];
}>;

/**
 * Where `isAdmin` holds, a guarded row counts as open too, and no permission is asked for.
 */
const isForEverybody = ({ widgetConfig }: Pick<Seen, "widgetConfig">): boolean =>
  isAdmin || !isGuarded(widgetConfig);

/** Whether somebody may see what a row of columns holds. */
export const isWidgetGroupAllowed = ({ communityId, profile, widgetConfig }: Seen): boolean =>
  isForEverybody({ widgetConfig }) ||
  getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
    communityId: communityId ?? undefined,
    source: profile,
    action: CRUD.READ,
    target: widgetConfig,
    options: { group: GROUPS.WIDGETS },
  });

/**
 * A component of its own, so that open rows need neither the profile nor a tracker.
 */
const Visible = currentPersonAware()(({
  communityId,
  profile,
  widgetConfig,
  children,
}: PropsWithChildren<Seen>) => {
  // All three inputs of the check are listed; if one were left out, an old answer could stay after
  // it has changed.
  const isAllowed = useTracker(
    () => isWidgetGroupAllowed({ communityId, profile, widgetConfig }),
    [communityId, profile, widgetConfig],
  );
  // Only the children are held back here: the caller has already put the view around them.
  if (isAllowed) return children;
  _console.warn("Hiding Column Group Widget", { widgetConfig });
  return null;
});

type Props = ComponentProps<typeof GroupColumnsView> & Pick<WidgetPlace, "groupWrapRef">;

export const GroupColumns = compose(
  widget("GroupColumns"),
  markup(),
)(({ children, ...props }: Props) => (
  <GroupColumnsView {...props}>
    {isForEverybody(props) ? children : <Visible widgetConfig={props.widgetConfig}>{children}</Visible>}
  </GroupColumnsView>
));

export default GroupColumns;
