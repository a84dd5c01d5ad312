import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { lazy } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

export type SubjectHeaderProps = Omit<WidgetPlace, "widgetConfig"> & Readonly<{ styleName: StyleName }>;

const meeting = lazy(() => import("korvessa-ui/components/widgets/page-header/meeting-header"));

/** What stands in the place of the title on pages about somebody or something. */
export const subjectHeaders: Readonly<Partial<Record<SystemPageType, ComponentType<SubjectHeaderProps>>>> = {
  ATTENDEE_DETAILS: lazy(() => import("korvessa-ui/containers/people/person-header")),
  MEETING_DETAILS: meeting,
  MEETING_SETTINGS: meeting,
  MEETING_VIRTUAL_DETAILS: meeting,
  MEETINGS_PRIVATE_DETAILS: meeting,
  MEETINGS_VIRTUAL_PRIVATE_DETAILS: meeting,
  ORGANIZATION_DETAILS: lazy(() => import("korvessa-ui/components/widgets/page-header/organization-header")),
};
