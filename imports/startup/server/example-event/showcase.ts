/*
 * Adds the showcase page to an event that already has a default site, and links it into the menus.
 * `writeShowcase` stores links and pictures, feeds their ids to `showcaseContent`, stores the
 * resulting page, and then adds a poll and the navigation links. The order matters, because the
 * later steps find the page and its widgets by querying the collections. The page's name serves as
 * the mark that the work has been done, so a second call changes nothing.
 */
import { showcaseContent } from "imports/startup/server/example-event/showcase-content";
import type Community from "korvessa-collections/models/communities/community";
import { Page } from "korvessa-collections/obj-factories/pages/samples/pages";
import { createNavLinkDefaults } from "korvessa-collections/obj-factories/nav-links/defaults";
import { storePage } from "korvessa-collections/templates/defaults/store-page";
import { getCollection } from "korvessa-platform/collection/registry";
import { defineFactory } from "korvessa-utilities/common/factories";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { SURVEY_CHART_TYPES, SURVEY_RESULT_TYPES, SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import WIDGETS from "korvessa-utilities/constants/widgets";

/**
 * The name is also the key by which the page is found again, before storing in `writeShowcase` and
 * after it in `writePoll`. The route is also the target of the new menu links.
 */
const PAGE = { name: "Good to know", route: "/good-to-know" };

const LINKS = [
  { name: "Tide table", url: "https://tides.example.com/harbour" },
  { name: "City map", url: "https://maps.example.com/halvorsund" },
  { name: "Ferries and trams", url: "https://travel.example.com" },
];

/**
 * Bare names, which `store` turns into urls: "rainwell" becomes "/example-event/rainwell.svg".
 */
const LOGOS = ["curbside", "lumen-leaf", "rainwell", "stack-timber"];

/** Where the page's own bar of buttons leads. */
const BUTTONS = [
  { name: "Floor plan", icon: "far fa-map", redirectUrl: "/maps" },
  { name: "Speakers", icon: "far fa-microphone", redirectUrl: "/speakers" },
  { name: "Questions", icon: "far fa-comments", redirectUrl: "/discussions" },
];

const POLL = {
  question: "How did you come here today?",
  answers: ["By ferry", "By bicycle", "By train", "On foot"],
};

/** Asks the readers of the page something. */
function writePoll(communityId: string): void {
  const surveys = getCollection(COLLECTIONS_NAMES.SURVEYS);
  // Key 0 in `labelsByAttribute` stands for the first entry of `attributes`, so the four answers
  // belong to the one question. That question is both the survey's name and the attribute's label.
  const { insertedId = "" } = surveys.upsertSurvey(null, {
    communityId,
    survey: { name: POLL.question, type: SURVEY_TYPES.POLL, callToActionLabel: "Vote" },
    attributes: [
      {
        label: POLL.question,
        type: ATTRIBUTE_TYPE_LABELS,
        chartType: SURVEY_CHART_TYPES.PIE_CHART,
        resultType: SURVEY_RESULT_TYPES.PERCENTAGE,
      },
    ],
    labelsByAttribute: { 0: POLL.answers.map((name) => ({ name })) },
  });
  // Looks for the page by name, so the page has to be stored before this runs. If it is not found,
  // the survey remains but is assigned to nothing.
  const entityId = getCollection(COLLECTIONS_NAMES.PAGES).findOne({ communityId, name: PAGE.name })?._id;
  if (entityId)
    surveys.assignToEntity({
      communityId,
      entityId,
      entityCollectionName: COLLECTIONS_NAMES.PAGES,
      surveysIds: [insertedId],
    });
}

/** A page of the organisers' own, with the widgets that no default page has. Answers false when it is there already. */
export function writeShowcase(event: Community): boolean {
  const { _id: communityId } = event;
  const site = getCollection(COLLECTIONS_NAMES.SITES).findDefault(communityId);
  // Stands before the first insert, so that a repeated call leaves no second set of links, images
  // or polls. False also comes back when the event has no default site.
  if (!site || getCollection(COLLECTIONS_NAMES.PAGES).findOne({ communityId, name: PAGE.name })) return false;
  const [links, images] = [getCollection(COLLECTIONS_NAMES.LINKS), getCollection(COLLECTIONS_NAMES.IMAGES)];
  const store = (name: string): string => images.insert({ communityId, url: `/example-event/${name}.svg` });
  // The argument is evaluated before the call, so the links and images are stored first, and their
  // ids keep the order of `LINKS` and `LOGOS`.
  const content = showcaseContent({
    linkIds: LINKS.map((link) => links.insert({ ...link, communityId })),
    logosIds: LOGOS.map(store),
    imageId: store("quay"),
    mapId: getCollection(COLLECTIONS_NAMES.MAPS).findOne({ communityId })?._id,
    locationId: getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findOne({
      communityId,
      name: "Great Hall",
    })?._id,
  });
  const page = defineFactory(Page)
    .attr("name", PAGE.name)
    .attr("route", PAGE.route)
    .option("content", content);
  // Has to precede the rest: `writePoll` looks for the stored page, and the button bar that gets
  // its links further down is part of this page's content.
  storePage(page, event, site);
  writePoll(communityId);

  // Goes by site and type, not by page, so it returns each matching widget that the site has at
  // the moment of the call.
  const widgetsOf = (...types: readonly string[]) =>
    getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS)
      .find({ communityId, siteId: site._id, widgetType: { $in: types } })
      .fetch();
  const menu = { siteId: site._id, community: event };
  // The desktop header, the mobile header and the navigation each keep links of their own, so the
  // same link is created once for each widget found.
  for (const widgetConfig of widgetsOf(WIDGETS.DESKTOP_HEADER, WIDGETS.MOBILE_HEADER, WIDGETS.NAVIGATION))
    createNavLinkDefaults({
      ...menu,
      widgetConfig,
      navLinkDefaults: [{ name: PAGE.name, icon: "far fa-info-circle", redirectUrl: PAGE.route }],
    });
  for (const widgetConfig of widgetsOf(WIDGETS.BUTTON_BAR_NAV))
    createNavLinkDefaults({ ...menu, widgetConfig, navLinkDefaults: BUTTONS });
  return true;
}
