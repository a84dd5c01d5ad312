import type Community from "korvessa-collections/models/communities/community";
import { Text } from "korvessa-collections/obj-factories/widget-configs/defaults";
import { inStyle } from "korvessa-collections/templates/defaults/pages/content";
import { HOME_BUTTONS } from "korvessa-collections/templates/defaults/pages/home";
import { getCollection } from "korvessa-platform/collection/registry";
import { describeEventDays } from "korvessa-utilities/common/date-time/event-days";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Says over the buttons of the home page what the event is, when and where. */
export function writeWelcome(event: Community): void {
  const { _id: communityId, theme, name, description, location } = event;
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const buttons = widgets.findOne({ communityId, widgetName: HOME_BUTTONS });
  const group = buttons && widgets.findOne({ communityId, childrenIds: buttons._id });
  if (!group) return;
  const value = `<h1>${name}</h1><p><strong>${describeEventDays(event)} · ${location}</strong></p><p>${description}</p>`;
  const text = inStyle(Text, { paddingTop: "32px" })
    .attr("value", value)
    .build({}, { scope: { communityId, theme } });
  const textId = widgets.insert({ ...text, communityId });
  widgets.update(
    { _id: group._id, communityId },
    { $set: { childrenIds: [textId, ...(group.childrenIds ?? [])] } },
  );
}
