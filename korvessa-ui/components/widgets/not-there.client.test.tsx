import store from "imports/ui/store";
import { OfSubject } from "korvessa-ui/components/widgets/mobile-header/controls/of-subject";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { styleNameDefault as styleName } from "korvessa-ui/composers/style-names/style-name-default";
import PersonHeader from "korvessa-ui/containers/people/person-header";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { eventually, openPage } from "korvessa-ui/testing";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { Suspense } from "korvessa-vendor/react";
import { afterAll, expect, test } from "vitest";

const site = await visitSite();
const { communityId, people } = site;
const { page, draw, close } = openPage(store);
afterAll(() => {
  close();
  return site.leave();
});
window.appRouter = AppRouter.create({ store });
subscribe("extraInitialData", {});

test("the page of a person who has left says so, and offers nothing to do with them", async () => {
  await site.signInAs("staff");
  const show = (personId: string): void =>
    draw(
      <Suspense>
        <PersonHeader {...{ communityId, styleName }} widgetConfigId="header" routeParams={{ personId }} />
        <OfSubject routeParams={{ personId }}>
          <button type="button">Ask for a meeting</button>
        </OfSubject>
      </Suspense>,
    );
  const offers = () => page.textContent.includes("Ask for a meeting");
  show(people.member.personId);
  await eventually(() => expect(offers()).toBe(true));
  show("whoHasLeftAlready");
  await eventually(() => expect(page.textContent).toContain("This person is not there"));
  await eventually(() => expect(offers()).toBe(false));
});
