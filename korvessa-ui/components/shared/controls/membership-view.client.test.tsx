import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import Meeting from "korvessa-collections/models/meetings/meeting";
import Membership from "korvessa-collections/models/meetings/membership";
import { MethodError } from "korvessa-platform/errors";
import { MembershipView } from "korvessa-ui/components/shared/controls/membership-view";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { eventually, openPage, settle } from "korvessa-ui/testing";
import { expect, test } from "vitest";

openCache();
const { page, draw } = openPage(store);

test("who cannot leave a session is told why", async () => {
  draw(
    <MembershipView
      meeting={new Meeting({ _id: "talk", name: "Talk" })}
      membership={new Membership({ _id: "seat", waitListedAt: new Date() })}
      isLoggedIn
      removeMembership={() => Promise.reject(new MethodError("not-allowed", "The doors are closed"))}
      styleName={styleNameDefault}
    />,
  );
  settle(() => page.querySelector("button")?.click());
  await eventually(() => expect(document.body.textContent).toContain("The doors are closed"));
});
