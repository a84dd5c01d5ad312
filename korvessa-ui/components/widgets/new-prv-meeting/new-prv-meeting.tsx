/*
 * Frames the form for private meetings as a widget and passes it the styles and the meeting's id.
 */
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { Edit } from "korvessa-ui/containers/meetings/private-meetings/edit";

/**
 * The id is optional and goes to Edit unchanged, so Edit has to cope with undefined.
 */
type Props = WidgetViewProps<"NewPrvMeeting"> & Readonly<{ meetingId?: string | undefined }>;

/** Where members arrange a meeting among themselves. */
export const NewPrvMeetingWidget = styleNames()(function NewPrvMeetingWidget({
  styleName,
  tagName,
  style,
  meetingId,
}: Props) {
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <Edit styleName={styleName} meetingId={meetingId} />
    </WidgetFrame>
  );
});
