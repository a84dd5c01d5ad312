import type Community from "korvessa-collections/models/communities/community";
import {
  Feature,
  GenericList,
  Hero,
  HtmlColumns,
  Links,
} from "korvessa-collections/obj-factories/widget-configs/defaults";
import { ofType } from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import { Page } from "korvessa-collections/obj-factories/pages/samples/pages";
import { createNavLinkDefaults } from "korvessa-collections/obj-factories/nav-links/defaults";
import { contentOf } from "korvessa-collections/templates/defaults/pages/content";
import { storePage } from "korvessa-collections/templates/defaults/store-page";
import { getCollection } from "korvessa-platform/collection/registry";
import { defineFactory } from "korvessa-utilities/common/factories";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import WIDGETS, { CTA_TYPES, GRAPHIC_TYPES } from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

const PAGE = { name: "Good to know", route: "/good-to-know" };

const to = (customUrl: string) => ({ type: ROUTE_TYPES.CUSTOM_URL, customUrl });

const withAttributes = (widget: Factory, attributes: Readonly<Record<string, unknown>>): Factory =>
  Object.entries(attributes).reduce((made, [name, value]) => made.attr(name, value), defineFactory(widget));

const ITEMS = [
  { icon: "fa-ship", heading: "By ferry", text: "Line 3 lands in front of the hall every ten minutes." },
  { icon: "fa-bicycle", heading: "By bicycle", text: "Two hundred covered stands, and a pump at the door." },
  { icon: "fa-train", heading: "By train", text: "Twelve minutes on foot from the central station." },
].map(({ icon, heading, text }) => ({
  graphicType: GRAPHIC_TYPES.ICON,
  iconType: icon,
  heading,
  text,
  ctaType: CTA_TYPES.NONE,
}));

const COLUMNS = [
  { header: "Doors", body: "<p>Open from eight in the morning until the last guest has left.</p>" },
  { header: "Quiet room", body: "<p>Behind the Lantern Room, with daybeds and no telephones.</p>" },
];

const CLOCK = {
  markup: `<p class="tide">High water at the quay: <strong class="time">…</strong></p>
<script>
  const next = new Date(Math.ceil(Date.now() / 44700000) * 44700000);
  document.querySelector('[class^="time"]').textContent = next.toTimeString().slice(0, 5);
</script>`,
  stylesheet: ".tide { text-align: center; font-size: 1.25em; }",
};

/** A page of the organisers' own, with widgets that no default page has. */
export function writeShowcase(event: Community): void {
  const { _id: communityId } = event;
  const site = getCollection(COLLECTIONS_NAMES.SITES).findDefault(communityId);
  if (!site || getCollection(COLLECTIONS_NAMES.PAGES).findOne({ communityId, name: PAGE.name })) return;
  const links = [
    { name: "Tide table", url: "https://tides.example.com/harbour" },
    { name: "City map", url: "https://maps.example.com/halvorsund" },
    { name: "Ferries and trams", url: "https://travel.example.com" },
  ].map((link) => getCollection(COLLECTIONS_NAMES.LINKS).insert({ ...link, communityId }));
  const sponsors = ["curbside", "lumen-leaf", "rainwell", "stack-timber"].map((name) =>
    getCollection(COLLECTIONS_NAMES.IMAGES).insert({ communityId, url: `/example-event/${name}.svg` }),
  );
  const content = contentOf(
    withAttributes(Hero, {
      headline: "Three days by the water",
      firstSubheading: "How to come, where to rest, whom to ask",
      ctaText: "See the agenda",
      route: to("/meetings"),
    }),
    withAttributes(GenericList, { items: ITEMS }),
    withAttributes(Feature, {
      heading: "Leave the car at home",
      text: "<p>Your badge is a ticket for all ferries, trams and buses of the city.</p>",
      ctaText: "Open the floor plan",
      ctaRoute: to("/maps"),
    }),
    withAttributes(HtmlColumns, { columns: COLUMNS }),
    withAttributes(Links, { linkIds: links }),
    withAttributes(ofType(WIDGETS.PHOTO), { imageIds: sponsors }),
    withAttributes(ofType(WIDGETS.CUSTOM_HTML), CLOCK),
  );
  const page = defineFactory(Page)
    .attr("name", PAGE.name)
    .attr("route", PAGE.route)
    .option("content", content);
  storePage(page, event, site);
  const menus = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).find({
    communityId,
    siteId: site._id,
    widgetType: { $in: [WIDGETS.DESKTOP_HEADER, WIDGETS.MOBILE_HEADER, WIDGETS.NAVIGATION] },
  });
  for (const widgetConfig of menus.fetch())
    createNavLinkDefaults({
      navLinkDefaults: [{ name: PAGE.name, icon: "far fa-info-circle", redirectUrl: PAGE.route }],
      widgetConfig,
      siteId: site._id,
      community: event,
    });
}
