/*
 * Checks that the person page and the controls wrapped in OfSubject agree about somebody who does
 * not exist: the header says so, and the button disappears.
 */
import { OfSubject } from "korvessa-ui/components/widgets/mobile-header/controls/of-subject";
import { styleNameDefault as styleName } from "korvessa-ui/composers/style-names/style-name-default";
import PersonHeader from "korvessa-ui/containers/people/person-header";
import { openSitePage } from "korvessa-ui/hooks/testing/site-page";
import { eventually } from "korvessa-ui/testing";
import { Suspense } from "korvessa-vendor/react";
import { expect, test } from "vitest";

const { site, page, draw } = await openSitePage();
const { communityId, people } = site;

test("the page of a person who has left says so, and offers nothing to do with them", async () => {
  await site.signInAs("staff");
  // Both parts get the same personId, as they do on a real page.
  const show = (personId: string): void =>
    draw(
      <Suspense>
        <PersonHeader {...{ communityId, styleName }} widgetConfigId="header" routeParams={{ personId }} />
        <OfSubject routeParams={{ personId }}>
          <button type="button">Ask for a meeting</button>
        </OfSubject>
      </Suspense>,
    );
  // Read anew at each call, because the page changes while the test waits.
  const offers = () => page.textContent.includes("Ask for a meeting");
  show(people.member.personId);
  // The button must be there first. Otherwise its absence later would prove nothing.
  await eventually(() => expect(offers()).toBe(true));
  // An id that belongs to nobody stands for a person who has left.
  show("whoHasLeftAlready");
  await eventually(() => expect(page.textContent).toContain("This person is not there"));
  await eventually(() => expect(offers()).toBe(false));
});
