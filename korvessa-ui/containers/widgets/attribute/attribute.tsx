/*
 * Chooses by the type of the page whose record an attribute is read from: a meeting, an
 * organization or a person. Each of the three is a lazy part that brings its own data, so a page
 * need not load the other two. The widget's props pass through unchanged.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentType } from "korvessa-vendor/react";

const Meeting = lazyPart(() => import("korvessa-ui/containers/widgets/attribute/meeting-attribute"));
const Organization = lazyPart(
  () => import("korvessa-ui/containers/widgets/attribute/organization-attribute"),
);
const Person = lazyPart(() => import("korvessa-ui/containers/widgets/attribute/person-attribute"));

type Props = Pick<WidgetPlace, "page" | "routeParams" | "communityId" | "widgetConfig">;

/** Whose attribute a page shows. */
const OWNERS: Readonly<Partial<Record<SystemPageType, ComponentType<Props>>>> = {
  [TYPES.ORGANIZATION_DETAILS]: Organization,
  [TYPES.MEETING_DETAILS]: Meeting,
  [TYPES.MEETING_VIRTUAL_DETAILS]: Meeting,
  [TYPES.MEETINGS_PRIVATE_DETAILS]: Meeting,
  [TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS]: Meeting,
  [TYPES.ATTENDEE_DETAILS]: Person,
};

/**
 * A page without a type, or of a type not in `OWNERS`, draws nothing. All four types of meeting
 * page lead to `Meeting`.
 */
const AttributeOfPage = (props: Props) => {
  const type = props.page?.systemPageType;
  const Data = type && OWNERS[type];
  return Data ? <Data {...props} /> : null;
};

export default compose(widget("Attribute"), communityAware({ callerName: "Attribute" }))(AttributeOfPage);
