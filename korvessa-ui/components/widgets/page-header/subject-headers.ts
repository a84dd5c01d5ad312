import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { LazyModules } from "korvessa-utilities/common/code-bundle";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentType } from "korvessa-vendor/react";

export type SubjectHeaderProps = Omit<WidgetPlace, "widgetConfig"> & Readonly<{ styleName: StyleName }>;

type Load = () => Promise<Readonly<{ default: ComponentType<SubjectHeaderProps> }>>;

const meeting: Load = () => import("korvessa-ui/components/widgets/page-header/meeting-header");

const HEADERS: Readonly<Partial<Record<SystemPageType, Load>>> = {
  ATTENDEE_DETAILS: () => import("korvessa-ui/containers/people/person-header"),
  MEETING_DETAILS: meeting,
  MEETING_SETTINGS: meeting,
  MEETING_VIRTUAL_DETAILS: meeting,
  MEETINGS_PRIVATE_DETAILS: meeting,
  MEETINGS_VIRTUAL_PRIVATE_DETAILS: meeting,
  ORGANIZATION_DETAILS: () => import("korvessa-ui/components/widgets/page-header/organization-header"),
};

/**
 * What stands in the place of the title on pages about somebody or something. A page brings it with its widgets: it is
 * the first of them, and the others would have to make room for it.
 */
export const subjectHeaders = new LazyModules(HEADERS);
