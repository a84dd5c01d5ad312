import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import variables from "korvessa-styles/styles/variables";
import { toMessages } from "korvessa-ui/i18n/custom-intl-provider";
import { findTerms } from "korvessa-ui/i18n/use-terms";
import { isLight } from "korvessa-utilities/common/color";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import WIDGETS, { WIDGET_COLUMNS_KIND } from "korvessa-utilities/constants/widgets";
import { encode } from "korvessa-vendor/html-entities";

const { mobile, tablet } = variables.mediaSizes;

type Place = Readonly<{
  community: Community | undefined;
  /** Of the page. */
  systemPageType: string | undefined;
  /** Tells the classes of a widget's parts. */
  classesOf: (widgetConfigId: string) => Readonly<Record<string, string>> | undefined;
  /** The colour that its organisers have chosen for a widget's headings. */
  headingColorOf: (widgetConfigId: string) => string | undefined;
  isMobile: boolean;
}>;

/** Draws a widget as its view will; nothing where that cannot be known yet. `partOf` answers the attribute "class". */
type Draw = (
  widget: Collections["widgetConfigs"]["record"],
  partOf: (name: string, more?: string) => string,
  place: Place,
) => string;

const drawBanner: Draw = (widget, partOf, { headingColorOf }) => {
  const headline = textOf(widget, "headline");
  if (!headline) return "";
  const lines = ["firstSubheading", "secondSubheading"]
    .map((field) => textOf(widget, field))
    .map((text) => (text ? `<h3 ${partOf("headline")}>${encode(text)}</h3>` : ""));
  const imageId = textOf(widget, "backgroundImageId");
  const url = (imageId ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(imageId) : undefined)?.url;
  const transparent = memberOf(widget, "backgroundImageTransparent") === true ? "transparent" : "";
  const picture = url ? `<img alt="" ${partOf("background", transparent)} src="${encode(url)}">` : "";
  const title = `<h1 ${partOf("title")}>${encode(headline)}</h1>`;
  // Light words are meant for the picture; all others can be read on the ground that is there without it.
  const color = headingColorOf(widget._id);
  const ground = url && color && isLight(color) ? "on-dark" : "";
  return `<section ${partOf("section", `${textOf(widget, "layout") ?? ""} ${ground}`.trim())}>${picture}<div ${partOf("container")}>${title}${lines.join("")}</div></section>`;
};

type Form = Readonly<{
  title: string;
  labels: readonly string[];
  /** What stands below the last field, and below the button. */
  hint?: string;
  help?: string;
  /** The way to the other form, where members can sign up by themselves. */
  other: readonly [question: string, link: string];
}>;

const FORMS: ReadonlyMap<string | undefined, Form> = new Map<string | undefined, Form>([
  [
    TYPES.LOGIN,
    {
      title: "Sign in",
      labels: ["E-mail", "Password"],
      help: "Forgot Your Password?",
      other: ["New here?", "Sign up"],
    },
  ],
  [
    TYPES.SIGN_UP,
    {
      title: "Sign up",
      labels: ["First name", "Last name", "E-mail", "Password"],
      hint: "At least 6 characters",
      other: ["You have an account?", "Sign in"],
    },
  ],
]);

/** The messages among these texts: an event can have its own words for them. */
const MESSAGES: Readonly<Record<string, string>> = {
  "Sign in": "sign.in",
  "Sign up": "sign.up",
  "Forgot Your Password?": "forgot.your.password",
};

const drawField = (label: string): string =>
  `<div class="field"><span class="label"><label>${label}</label></span><input class="input" type="text" disabled></div>`;

/** Nobody can type into it yet, for that would be lost, and it looks like that. */
const drawForm: Draw = (_widget, partOf, { community, systemPageType }) => {
  const form = FORMS.get(systemPageType);
  const isSignUpEnabled = community?.isSignUpEnabled === true;
  const isClosed = systemPageType === TYPES.SIGN_UP && !isSignUpEnabled;
  if (!form || !community || isClosed || community.isSingleSignOnEnabled()) return "";
  const { title, labels, hint, help, other } = form;
  const words = toMessages(findTerms(community._id));
  const say = (text: string): string => encode(words[MESSAGES[text] ?? ""] ?? text);
  const toRegister = isSignUpEnabled ? undefined : community.signInRequiredMessage;
  const lines = [
    ...(community.logoImageId ? [] : [`<p class="event-name"><a>${encode(community.name ?? "")}</a></p>`]),
    // As narrow as the form, which sheets ask of it.
    `<h1 class="sign-in-title" max-width="${mobile}">${say(title)}</h1>`,
    `<div class="sign-in-form">`,
    ...(toRegister ? [`<p>${encode(toRegister)}</p>`] : []),
    `${labels.map(drawField).join("")}`,
    ...(hint ? [`<p class="app-help-text">${hint}</p>`] : []),
    `<button class="sign-in-button l-w100" type="button" disabled><span>${say(title)}</span></button>`,
    ...(help ? [`<p class="sign-in-forgotten"><a>${say(help)}</a></p>`] : []),
    `</div>`,
    ...(isSignUpEnabled ? [`<p class="sign-in-callout">${other[0]} <a>${say(other[1])}</a></p>`] : []),
  ];
  return `<section ${partOf("section")} inert><div ${partOf("container")}>${lines.join("")}</div></section>`;
};

const SIGHTS: Readonly<Record<string, Draw>> = {
  [WIDGETS.HERO]: drawBanner,
  [WIDGETS.SIGN_IN]: drawForm,
};

const FRAMES: readonly unknown[] = [WIDGETS.GROUP, ...WIDGET_COLUMNS_KIND];

/**
 * The banner or the form with which a page begins, if it does: until its widget is there the browser shows this, by the
 * widget's own sheet.
 */
export function drawFirstSight(widgetConfigIds: readonly string[], place: Place): string {
  const configs = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const widgets = widgetConfigIds.map((id) => configs.findOne(id));
  const first = widgets.find((widget) => widget && !FRAMES.includes(widget.widgetType));
  const draw = first && SIGHTS[first.widgetType];
  const classes = draw && place.classesOf(first._id);
  if (!classes || first.onlyForDevice) return "";
  const partOf = (name: string, more = ""): string =>
    `class="${encode(`${more} ${classes[name] ?? ""}`.trim())}"`;
  const sight = draw(first, partOf, place);
  const narrow = place.isMobile ? ` max-width="${mobile} ${tablet}"` : "";
  return sight && `<div class="group-layout"${narrow}>${sight}</div>`;
}
