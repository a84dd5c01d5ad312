/*
 * Builds the widget tree of one showcase page from ready-made factories and stores nothing itself.
 * Small helpers wrap the shapes that recur (routes, tables, headings, named tabs), and the
 * constants hold the longer sample data. `showcaseContent` puts them together in a single
 * `contentOf` call, whose arguments stand in the order of the page. Whatever must exist as a
 * stored document, such as links, pictures and the map, comes in as an id, so the caller has to
 * write or look up those documents first.
 */
import {
  BannerAd,
  Button,
  ButtonBarNav,
  Contact,
  FacebookPage,
  FacebookPost,
  Feature,
  GenericList,
  Hero,
  HtmlColumns,
  Image,
  InstagramPost,
  Links,
  PeopleGalleryFactory,
  Photo,
  PreviewMap,
  Prompt,
  Survey,
  Tabs,
  Text,
  TextHeading,
} from "korvessa-collections/obj-factories/widget-configs/defaults";
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import { ofType } from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import { contentOf, inStyle, named, row } from "korvessa-collections/templates/defaults/pages/content";
import {
  BANNER_ADD_ITEM_SIZE_TYPES,
  BANNER_ADD_ITEMS_TO_DISPLAY_TYPES,
} from "korvessa-utilities/constants/banner-ad";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import WIDGETS, { CTA_TYPES, GRAPHIC_TYPES } from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

import { file, picture } from "imports/startup/server/example-event/widgets";
import { defineFactory, withAttributes } from "korvessa-utilities/common/factories";

/**
 * Wraps a path such as "/maps" as a custom-URL route, the shape that the `route` and `ctaRoute`
 * attributes below take. The Button near the end differs: it takes a plain `url`.
 */
const to = (customUrl: string) => ({ type: ROUTE_TYPES.CUSTOM_URL, customUrl });

/**
 * One factory serves two widgets, as the `image` option of the Feature and the `venueImage` option
 * of the Contact, so a change here alters both.
 */
const quay = picture("quay.svg");

/**
 * `file` puts the folder in front, so "sign-curbside.svg" is stored as
 * "/example-event/sign-curbside.svg".
 */
const ADVERTISEMENTS = [
  { name: "Curbside", imageUrl: file("sign-curbside.svg"), route: to("/organizations") },
  { name: "Lumen & Leaf", imageUrl: file("sign-lumen-leaf.svg"), route: to("/organizations") },
  { name: "Stack Timber", imageUrl: file("sign-stack-timber.svg"), route: to("/organizations") },
];

/**
 * The literals hold what differs, and the `map` adds what is the same for each: an icon as the
 * graphic and no call to action. `icon` becomes `iconType` on the way, so the first entry ends up
 * with `iconType: "fa-ship"`.
 */
const WAYS = [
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

const PAPERS = [
  {
    heading: "The quay in numbers",
    text: "Tides, berths and visitors since 1990.",
    url: file("quay.pdf"),
    filename: "quay.pdf",
    mimetype: "application/pdf",
    graphicType: GRAPHIC_TYPES.THUMBNAIL_PREVIEW,
    ctaType: CTA_TYPES.BUTTON,
    ctaText: "Download",
  },
];

/**
 * The first row holds the captions, but `tableOf` treats it like the others, so it comes out as
 * ordinary cells. Rows need the same number of entries, since short ones are not padded.
 */
const HOURS = [
  ["Place", "Opens", "Closes"],
  ["Cloakroom", "8:00", "19:00"],
  ["Kitchen on the quay", "11:30", "21:00"],
  ["Ferry to the old town", "7:40", "23:20"],
];

/** Tables are stored as the editor writes them. */
const tableOf = (rows: readonly (readonly string[])[]): string => {
  // The text goes into the markup as it is, so a cell has to be valid HTML already. `["Cloakroom",
  // "8:00"]` gives two `td` elements; joining with an empty separator keeps commas from landing
  // between them.
  const cells = (row: readonly string[]) =>
    row.map((cell) => `<td class="table-cell-node"><p>${cell}</p></td>`).join("");
  const body = rows.map((row) => `<tr class="table-row-node">${cells(row)}</tr>`).join("");
  return `<table class="table-node"><tbody>${body}</tbody></table>`;
};

/**
 * The script rounds the present up to the next multiple of 44,700,000 ms, which is 12 hours 25
 * minutes, and shows it as HH:MM in the visitor's own time zone. The ellipsis stands until it has
 * run. The selector matches a class attribute that begins with "time", so the element is still
 * found if something is appended to that name; another class in front of it would break the match.
 */
const CLOCK = {
  markup: `<p class="tide">High water at the quay: <strong class="time">…</strong></p>
<script>
  const next = new Date(Math.ceil(Date.now() / 44700000) * 44700000);
  document.querySelector('[class^="time"]').textContent = next.toTimeString().slice(0, 5);
</script>`,
  stylesheet: ".tide { text-align: center; font-size: 1.25em; }",
};

/** As wide as the texts around it. */
const IN_COLUMN = { contentMaxWidth: "1170px", paddingRight: "15px", paddingLeft: "15px" };

/**
 * The name and the automatic width go on the group, not on the widgets inside. Even a single
 * widget is wrapped, so that each tab is one named child of `tabs`.
 */
const tab = (name: string, ...widgets: readonly Factory[]): Factory =>
  named(name, inStyle(groupOf(...widgets), { widgetWidth: "auto" }));

/**
 * Expects the results of `tab`, whose names sit on the groups, and passes them on as `children` in
 * the given order. `IN_COLUMN` supplies the width and side padding; the space above and below is
 * added here.
 */
const tabs = (name: string, ...all: readonly Factory[]): Factory =>
  named(
    name,
    defineFactory(inStyle(Tabs, { ...IN_COLUMN, paddingTop: "20px", paddingBottom: "30px" })).option(
      "children",
      all,
    ),
  );

const heading = (text: string): Factory => withAttributes(TextHeading, { value: `<h2>${text}</h2>` });

/**
 * Ids of documents that exist before the content is built. The map and the location are looked up
 * rather than created, so either may be undefined, and the `PreviewMap` then receives it as such.
 */
type Stored = Readonly<{
  linkIds: readonly string[];
  /**
   * Becomes `imageIds` of the `Photo` widget under "Made possible by", in the same order.
   */
  logosIds: readonly string[];
  /** A picture of the quay. */
  imageId: string;
  /** The plan of the venue, and a room on it. */
  mapId: string | undefined;
  locationId: string | undefined;
}>;

/** One widget of each type that can stand on any page, and stands on no default page. */
export const showcaseContent = ({ linkIds, logosIds, imageId, mapId, locationId }: Stored): Factory =>
  contentOf(
    withAttributes(Hero, {
      headline: "Three days by the water",
      firstSubheading: "How to come, where to rest, whom to ask",
      ctaText: "See the agenda",
      ctaRoute: to("/meetings"),
    }),
    ButtonBarNav,
    withAttributes(GenericList, { items: WAYS }),
    withAttributes(BannerAd, {
      items: ADVERTISEMENTS,
      itemSize: BANNER_ADD_ITEM_SIZE_TYPES.LARGE,
      itemsToDisplay: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.TWO,
    }),
    withAttributes(defineFactory(Feature).option("image", quay), {
      heading: "Leave the car at home",
      text: "<p>Your badge is a ticket for all ferries, trams and buses of the city.</p>",
      ctaText: "Open the floor plan",
      ctaRoute: to("/maps"),
    }),
    withAttributes(HtmlColumns, { columns: COLUMNS }),
    withAttributes(defineFactory(Contact).option("venueImage", quay), {
      venueName: "Old Boatyard",
      subHeading: "Three halls on the quay",
      venueAddress: "Tollbod Quay 4, Halvorsund",
      venueLocation: { lat: 59.9075, lng: 10.7365 },
    }),
    tabs(
      "Practical things",
      tab(
        "Opening hours",
        withAttributes(ofType(WIDGETS.TABLE), {
          value: tableOf(HOURS),
        }),
      ),
      tab("Papers", withAttributes(ofType(WIDGETS.DOCUMENTS_GALLERY), { items: PAPERS })),
      tab("Links", withAttributes(Links, { linkIds })),
      tab("A film", withAttributes(ofType(WIDGETS.EMBED_VIDEO), { videoURL: file("harbour.webm") })),
      tab("The Great Hall", withAttributes(PreviewMap, { mapId, locationId })),
    ),
    withAttributes(inStyle(ofType(WIDGETS.CUSTOM_HTML), { contentMaxWidth: "none" }), CLOCK),
    Survey,
    ofType(WIDGETS.SEPARATOR),
    ofType(WIDGETS.CAMPAIGNS_GALLERY),
    Prompt,
    heading("Whom you can ask"),
    PeopleGalleryFactory,
    row(
      "Before you go",
      { ...IN_COLUMN, paddingTop: "20px" },
      groupOf(
        withAttributes(inStyle(ofType(WIDGETS.ICON), { fontSize: "32px" }), {
          icon: "fa-umbrella",
          route: to("/maps"),
        }),
        withAttributes(Text, {
          value: "<p>It rains sideways here. Borrow an umbrella at the cloakroom.</p>",
        }),
        withAttributes(Button, { label: "Write to the organisers", url: "/discussions" }),
      ),
      groupOf(withAttributes(Image, { imageId, imageAltText: "The old quay" })),
    ),
    withAttributes(ofType(WIDGETS.CTA_BAR), {
      heading: "Still looking for somebody?",
      subheading: "Everybody who is here, by name",
      ctaText: "See who is here",
      ctaRoute: to("/people"),
    }),
    heading("Our exhibitors"),
    withAttributes(ofType(WIDGETS.ORGANIZATIONS_GALLERY), { layoutType: "center" }),
    heading("Made possible by"),
    withAttributes(Photo, { imageIds: logosIds }),
    tabs(
      "Elsewhere",
      tab("In short", withAttributes(Text, { value: "<p>What others write about days by the water.</p>" })),
      tab("Facebook", FacebookPage),
      tab("A post", FacebookPost),
      tab("Instagram", InstagramPost),
      tab(
        "Twitter",
        withAttributes(ofType(WIDGETS.TWITTER_TIMELINE), { twitterWidgetUrl: "https://twitter.com/twitter" }),
      ),
      tab(
        "Wall",
        withAttributes(ofType(WIDGETS.WALL_IO), {
          wallUrl: "https://my.walls.io/demo",
          wallName: "Days by the water",
        }),
      ),
    ),
  );
