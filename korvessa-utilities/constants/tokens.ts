import { AUTH_LINK_TARGETS } from "./communication/auth-link-targets";
import { CAMPAIGN_TEMPLATE_TAGS } from "./communication/campaign-template-tags";
import { table, valuesOf } from "./table";

const BUTTON_OPTIONS = [
  { name: "class", defaultValue: "campaign-button" },
  { name: "linkto", defaultValue: AUTH_LINK_TARGETS.APP_HOST },
  { name: "pathTo" },
  { name: "content" },
] as const;

/**
 * The placeholders of rich text. A plain one stands for a text and is written between double braces; a component
 * stands for a rendered element and is written as an element of its own name.
 */
export const TOKEN_TYPES = table({
  PLAIN: {
    name: "PLAIN",
    text: "Text",
    types: valuesOf(CAMPAIGN_TEMPLATE_TAGS).map((name) => ({ name, options: [] })),
  },
  COMPONENT: {
    name: "COMPONENT",
    text: "Component",
    types: [
      { name: "p-auth-link-button", options: BUTTON_OPTIONS },
      { name: "p-password-reset-link-button", options: BUTTON_OPTIONS },
      { name: "p-link-button", options: [{ name: "href" }, { name: "content" }] },
      { name: "p-private-meeting-request", options: [{ name: "content" }] },
    ],
    /** A whole element: 1 its name, 2 the text of its attributes, 3 its content. */
    regex: /<(p-[a-z-]+)((?:\s+[\w-]+="[^"<>]*")*)\s*>([^<>]*)<\/\1>/g,
    /** One attribute: 2 its name, 3 its value. */
    optionsRegex: /(?<![\w-])(([\w-]+)="([^"]*)")/g,
    /** The short form that somebody types: 1 the name. It ends like no beginning of a whole element. */
    friendlyRegex: /<(p-[a-z-]+)\s*\/>/g,
  },
});
