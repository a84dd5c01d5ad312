/*
 * Chooses where the people list gets its people from, going by the system page type of the page.
 * Meeting pages lead to one of two variants, handed to lazyPart as dynamic imports, while the
 * plain list is imported directly because it is the fallback. All the props go on unchanged, so
 * whichever branch is taken sees the same input.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { PeopleBaseData } from "korvessa-ui/containers/widgets/people/people-base";
import { widget } from "korvessa-ui/containers/widgets/widget";
import type { WidgetProps } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = ComponentProps<typeof PeopleBaseData> &
  Pick<WidgetProps, "widgetConfig"> &
  Readonly<{
    page?: Readonly<{ systemPageType?: SystemPageType | undefined }> | undefined;
  }>;

const OfPublicMeeting = lazyPart(() => import("korvessa-ui/containers/widgets/people/public-meeting-people"));
const OfPrivateMeeting = lazyPart(
  () => import("korvessa-ui/containers/widgets/people/private-meeting-people"),
);

const { MEETING_DETAILS, MEETING_VIRTUAL_DETAILS } = TYPES;
const { MEETINGS_PRIVATE_DETAILS, MEETINGS_VIRTUAL_PRIVATE_DETAILS } = TYPES;

/** The people of the page's meeting; elsewhere those whom the page gives. */
function PeopleOfPage(props: Props) {
  // A missing page and a page without a type both give undefined here, and so end in the default
  // branch.
  switch (props.page?.systemPageType) {
    case MEETING_DETAILS:
    case MEETING_VIRTUAL_DETAILS:
      return <OfPublicMeeting {...props} />;
    case MEETINGS_PRIVATE_DETAILS:
    case MEETINGS_VIRTUAL_PRIVATE_DETAILS:
      return <OfPrivateMeeting {...props} />;
    default:
      return <PeopleBaseData {...props} />;
  }
}

export default widget("People")(PeopleOfPage);
