/*
 * Shows an attribute of the page's meeting, which is brought by its id and read from the prop
 * `meeting`.
 */
import { Attribute } from "korvessa-ui/components/widgets/attribute/attribute";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { withAttribute } from "korvessa-ui/containers/widgets/attribute/with-attribute";

const MeetingAttributeData = withAttribute({ owner: meetingById(), attributeOwnerProp: "meeting" })(
  Attribute,
);

export default MeetingAttributeData;
