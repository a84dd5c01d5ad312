/*
 * Chooses by the page's systemPageType which composer feeds the attributes group, and draws the
 * view through it. OWNERS maps page types to composers; attributesOfPage looks the type up at each
 * drawing and keeps the composed components for reuse.
 */
import { AttributesGroup as AttributesGroupView } from "korvessa-ui/components/attributes-group/attributes-group";
import type { AttributesData } from "korvessa-ui/containers/attributes-group/helpers";
import { meetingAttributesComposer } from "korvessa-ui/containers/attributes-group/meeting-attributes-group";
import { organizationAttributesComposer } from "korvessa-ui/containers/attributes-group/organization-attributes-group";
import { personAttributesComposer } from "korvessa-ui/containers/attributes-group/person-attributes-group";
import type { CommunityProps, RouteProps } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentType } from "korvessa-vendor/react";

type Page = Readonly<{ systemPageType?: SystemPageType | null | undefined }>;
type OnPage = CommunityProps & RouteProps & Readonly<{ page?: Page | null | undefined }>;

type Step = (view: ComponentType<object>) => ComponentType<OnPage>;

/** Whose attributes a page shows. */
const OWNERS: Readonly<Partial<Record<SystemPageType, Step>>> = {
  [TYPES.ORGANIZATION_DETAILS]: organizationAttributesComposer,
  [TYPES.MEETING_DETAILS]: meetingAttributesComposer,
  [TYPES.MEETING_VIRTUAL_DETAILS]: meetingAttributesComposer,
  [TYPES.MEETINGS_PRIVATE_DETAILS]: meetingAttributesComposer,
  [TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS]: meetingAttributesComposer,
  [TYPES.ATTENDEE_DETAILS]: personAttributesComposer,
};

/** Brings a group of attributes those of the record that its page is about. On other pages nothing is drawn. */
export function attributesOfPage(): Composer<AttributesData, OnPage>;
export function attributesOfPage() {
  return (View: ComponentType<object>): ComponentType<OnPage> => {
    // Keyed by composer, not by page type: the four kinds of meeting page share one component, so
    // going from one to another does not by itself mount the group afresh.
    const composed = new Map<Step, ComponentType<OnPage>>();
    const AttributesOfPage = (props: OnPage) => {
      const type = props.page?.systemPageType;
      const composer = type && OWNERS[type];
      // Reached without a page, without a type and for a type that OWNERS does not list.
      if (!composer) return null;
      // Composing again at each drawing would give React a new component type, which unmounts the
      // old group and drops its state.
      const Group = composed.get(composer) ?? composer(View);
      composed.set(composer, Group);
      return <Group {...props} />;
    };
    return AttributesOfPage;
  };
}

/** All attributes of the record that the page is about. */
export const AttributesGroup = attributesOfPage()(AttributesGroupView);
