/*
 * Draws one section of a layout as a root row of columns, under the shared id or the page's own
 * one for it, and nothing where the layout names no section.
 */
import { GroupColumns } from "korvessa-ui/containers/widgets/group-columns/group-columns";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { getCustomOrMainLayoutSectionId } from "korvessa-utilities/constants/widgets";

type Props = Omit<WidgetPlace, "widgetConfigId" | "widgetConfig" | "widgetType" | "children"> &
  Readonly<{ layoutSectionId: string | undefined }>;

/** A section that pages share, or the page's own one in its place. */
export function LayoutSection({ layoutSectionId, ...place }: Props) {
  if (!layoutSectionId) return null;
  const id = getCustomOrMainLayoutSectionId(place.page ?? {}, layoutSectionId);
  // A changed id changes the key too, so the row is mounted anew and keeps no state of the former
  // section.
  return <GroupColumns key={id} {...place} widgetConfigId={id} rootColumns />;
}
