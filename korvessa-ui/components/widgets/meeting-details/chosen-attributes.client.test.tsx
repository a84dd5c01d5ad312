/*
 * Draws ChosenAttributes for a stored meeting and compares the whole text of the page. The
 * attributes and one widget configuration are stored once for all cases; each case then stores its
 * own meeting and passes its own configuration to the component.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/communities/communities";
import "korvessa-collections/collections/meetings/meetings";
import "korvessa-collections/collections/profiles/attributes";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { getCollection } from "korvessa-platform/collection/registry";
import { ChosenAttributes } from "korvessa-ui/components/widgets/meeting-details/chosen-attributes";
import { styleNameDefault as styleName } from "korvessa-ui/composers/style-names/style-name-default";
import { openPage } from "korvessa-ui/testing";
import { expect, test } from "vitest";

openCache();
const { page, draw } = openPage(store);
const communityId = "community000000001";
const fields = { communityId, collectionName: "meetings", type: "String" };
/**
 * Both flags are needed for a field to count as asked for; "hall" below lacks them.
 */
const asked = { ...fields, isEditable: true, isUsedForPrivateItems: true };
for (const attribute of [
  { ...asked, _id: "bring", name: "bring", label: "Please bring" },
  { ...asked, _id: "wear", name: "wear", label: "Please wear" },
  { ...asked, _id: "name", name: "name", label: "Subject" },
  { ...fields, _id: "hall", name: "hall", label: "Hall" },
])
  getCollection("profiles-attributes").table.insert(attribute);
// Gives "wear" a widget of its own in this community, so the private meeting must leave it out
// although it holds "Hat".
getCollection("widgetConfigs").table.insert({ _id: "own", communityId, attributeId: "wear" });

// Label and value follow each other without a space, as "Please bring" and "Cake" do. The last
// case shows that a chosen field wins even in a private meeting, and needs neither flag.
test.each([
  ["a private meeting all that its invitation asks for", { isPrivate: true }, {}, "Please bringCake"],
  ["a session nothing", {}, {}, ""],
  ["both what was chosen", { isPrivate: true }, { attributeId: "hall" }, "HallNorth"],
])("the page shows of %s", (_, kind, widgetConfig, text) => {
  const { table } = getCollection("meetings");
  // The cases share one id, so the meeting of the case before has to go first.
  table.remove({ _id: "lunch" });
  table.insert({
    _id: "lunch",
    communityId,
    name: "Lunch",
    bring: "Cake",
    wear: "Hat",
    hall: "North",
    ...kind,
  });
  const meeting = getCollection("meetings").findOne("lunch") ?? expect.fail();
  const attributes = getCollection("profiles-attributes").find({ communityId }).fetch();
  draw(<ChosenAttributes {...{ attributes, meeting, widgetConfig, styleName }} labels={[]} />);
  expect(page.textContent).toBe(text);
});
