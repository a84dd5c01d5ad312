/*
 * Puts an error page together as one HTML string with its style and script inside.
 * `renderErrorPage` takes the wording from `PAGES` and the addresses from its caller, and a link
 * or sentence whose address is missing is left out. The browser script depends on this markup: it
 * reads the body's data attributes, moves `.content-container` and fills the element that `slot`
 * makes.
 */
import type { ErrorPageType } from "app/error-pages/error-page";
import { encode } from "korvessa-vendor/html-entities";

/** Where the pages lead. What an installation has not got is left out. */
export type Addresses = Readonly<{
  home?: string | undefined;
  supportMail?: string | undefined;
  statusPage?: string | undefined;
  /** The script that asks for the reader's consent, and by what name it knows this installation. */
  consentNotice?: Readonly<{ script: string; id: string }> | undefined;
}>;

type Content = Readonly<{
  title: string;
  headLine: string;
  subHeader: readonly [string, string];
  /** Markup. */
  text: (addresses: Addresses) => string;
  buttons: readonly ("home" | "statusPage" | "support")[];
}>;

/**
 * The script looks the element up by this id and replaces all that is in it, so the text stays
 * only until the status page has answered or failed.
 */
const slot = (text: string): string => `<span id="replace-with-fetched-data"><em>${text}</em></span>`;

const PAGES: Readonly<Record<ErrorPageType, Content>> = {
  "404": {
    title: "Korvessa - 404",
    headLine: "404",
    subHeader: ["Oops, the page you're", "looking for does not exist."],
    // Joined from what is there, so a single sentence has no stray line break and none gives an
    // empty paragraph.
    text: ({ home, supportMail }) =>
      [
        ...(home ? ["You may want to head back to the homepage."] : []),
        ...(supportMail ? ["If you think something is broken, report a problem."] : []),
      ].join("<br>"),
    buttons: ["home", "support"],
  },
  "503": {
    title: "Korvessa - 503",
    headLine: "503",
    subHeader: ["Looks like we're having", "some server issues."],
    text: ({ statusPage }) =>
      statusPage
        ? `Our status page is currently reporting a status of <strong>${slot("fetching from status page...")}</strong>.`
        : "",
    buttons: ["statusPage", "support"],
  },
  maintenance: {
    title: "Korvessa - Maintenance",
    headLine: "Maintenance",
    subHeader: ["We're undergoing a bit of", "scheduled maintenance."],
    text: ({ statusPage }) =>
      statusPage
        ? `This scheduled maintenance period is for<br>${slot("fetching maintenance period...")}<br>Check our status page for more information.`
        : "",
    buttons: ["statusPage"],
  },
};

/**
 * The compiler demands an entry in `PAGES` for each type, but does not notice one that is lacking
 * here.
 */
export const ERROR_PAGE_TYPES: readonly ErrorPageType[] = ["404", "503", "maintenance"];

/**
 * The content begins 30px to the left and unseen until the script adds `in`. It needs
 * `position:relative`, or the `top` that the script sets would do nothing. The `h1` follows the
 * window between two bounds: at 375px, 18vw is 67.5px, just under the upper bound of 68px with a
 * root size of 16px.
 */
const STYLE = `
*{box-sizing:border-box}
html,body{height:100%;margin:0}
body{background:#1f4e79;color:#fff;font:1rem/1.5 system-ui,sans-serif}
.content-container{position:relative;left:-30px;max-width:400px;margin:0 auto;padding:1rem;opacity:0;transition:left .5s,opacity .5s}
.content-container.in{left:0;opacity:1}
h1{margin:0;font-size:clamp(3.5rem,18vw,4.25rem);line-height:1.1;opacity:.4}
[data-type=maintenance] h1{font-size:min(12.5vw,3.1rem)}
h2{margin:0;font-size:1.75rem;font-weight:400;line-height:1.25}
hr{width:4rem;margin:1.5rem 0;border:0;border-top:2px solid}
nav{display:flex;gap:1rem;margin-top:2rem}
a{padding:.65rem 1rem;font-size:.9375rem;border:1px solid;border-radius:.25rem;color:inherit;text-align:center;text-decoration:none}
a:hover,a:focus-visible{background:#fff;color:#1f4e79}
@media(max-width:485px){nav{justify-content:space-between}a{width:45%;padding-inline:.5rem}}
@media(prefers-reduced-motion:reduce){.content-container{left:0;transition:none}}`;

const LABELS = {
  home: "Go to homepage",
  statusPage: "View Statuspage",
  support: "Report a problem",
} as const;

function consentElements({ consentNotice }: Addresses): string {
  if (!consentNotice) return "";
  const { script, id } = consentNotice;
  // The script calls the function after each choice.
  return `<script>function OptanonWrapper() {}</script>
<script src="${encode(script)}" data-domain-script="${encode(id)}" async></script>`;
}

/** A whole page that needs nothing from the application. The script is that of `start.ts`. */
export function renderErrorPage(type: ErrorPageType, addresses: Addresses, script: string): string {
  const { title, headLine, subHeader, text, buttons } = PAGES[type];
  const { home, statusPage, supportMail } = addresses;
  // Without an address for support this stays empty, where a bare template would give a link to
  // `mailto:undefined`.
  const targets = { home, statusPage, support: supportMail && `mailto:${supportMail}` };
  const links = buttons.flatMap((name) => {
    const target = targets[name];
    return target
      ? [`<a href="${encode(target)}" target="_blank" rel="noopener noreferrer">${LABELS[name]}</a>`]
      : [];
  });
  // Without a status page the attribute is empty, which the script takes as nothing to ask. The
  // script goes in unencoded, so it must not contain a closing script tag.
  return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>${STYLE}</style>
<noscript><style>.content-container{left:0;opacity:1}</style></noscript>
${consentElements(addresses)}
</head>
<body data-type="${type}" data-status-page="${encode(statusPage ?? "")}">
<main class="content-container">
<h1>${headLine}</h1>
<h2>${subHeader.join("<br>")}</h2>
<hr>
<p>${text(addresses)}</p>
<nav>${links.join("\n")}</nav>
</main>
<script type="module">${script}</script>
</body>
</html>
`;
}
