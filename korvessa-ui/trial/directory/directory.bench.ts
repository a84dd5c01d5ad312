import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import type { Page } from "playwright-core";

const PAGE = 60;

/** Throws the list to its end until it has come to a person, and answers how many elements the page holds then. */
const elementsAt = (page: Page, place: number): Promise<number> =>
  page.evaluate(
    async (id) => {
      const list = document.querySelector(".listing-wrapper");
      while (!document.getElementById(id)) {
        list?.scrollTo(0, list.scrollHeight);
        // Without a pause: the next page comes between two throws or during one.
        await new Promise((resolve) => setTimeout(resolve));
      }
      return document.querySelectorAll("*").length;
    },
    `item-person${place - 1}`,
  );

export const benches = [
  {
    name: "elements of a list of 10,000 people at its end ÷ after its first three pages",
    goal: 1,
    atMost: true,
    async measure(): Promise<number> {
      const [site, browser] = await Promise.all([
        servePage("korvessa-ui/trial/directory/page.tsx"),
        openBrowser(),
      ]);
      try {
        const page = await browser.newPage({ viewport: { width: 1200, height: 900 } });
        await page.goto(site.address);
        const first = await elementsAt(page, 3 * PAGE);
        return (await elementsAt(page, 10_000)) / first;
      } finally {
        await browser.close();
        site.close();
      }
    },
  },
];
