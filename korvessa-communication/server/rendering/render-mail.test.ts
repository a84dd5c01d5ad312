/*
 * Follows the text of a campaign on its way to a mail: renderMail sets it into a layout and
 * collects the personal links, and fillTags later puts values in place of the tags. The system's
 * own templates are checked as well, since they are written with the same tags. Pages are parsed
 * before they are compared, so most checks don't depend on how the HTML is spelt.
 */
import { fillTags } from "korvessa-communication/server/rendering/fill-tags";
import { renderMail } from "korvessa-communication/server/rendering/render-mail";
import {
  buildAutoSchedulerCompletionTemplate,
  buildSystemTemplates,
  cleanString,
} from "korvessa-communication/server/setup/system-templates";
import campaignSchema from "korvessa-schema/models/communication/campaign/campaign";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { valuesOf } from "korvessa-utilities/constants/table";
import { parseHtml } from "korvessa-vendor/html-parser";
import { expect, test } from "vitest";

const COMMUNITY = "aaaaaaaaaaaaaaaaa";
/**
 * The name matters: the templates look for their layout by it, as the last check on them shows.
 */
const LAYOUTS = [{ _id: "bbbbbbbbbbbbbbbbb", name: "Standard Campaign" }];

/**
 * Sets a colour for texts and one for buttons, and has a second column whose picture lies outside
 * the content. Finding "a.png" in a result therefore tells that the layout was used.
 */
const LAYOUT = `<mjml>
  <mj-head><mj-attributes><mj-text color="#112233" /><mj-button background-color="#445566" /></mj-attributes></mj-head>
  <mj-body background-color="#eeeeee">
    <mj-section><mj-column>{{ content }}</mj-column><mj-column width="30%"><mj-image src="a.png" /></mj-column></mj-section>
  </mj-body>
</mjml>`;

test("an e-mail has the layout's frame and looks around the text, and its own links", () => {
  // The second link has single quotes and attribute names in mixed case, as an editor may leave
  // them; both must be read all the same.
  const text = `<mj-text><p class="x">1 &lt; 2</p></mj-text><mj-table><tr><td>cell</td></tr></mj-table>
    <p-link-button href="https://a.example/?b=1&amp;c=2">Go</p-link-button>
    <p-auth-link-button linkto='adminHost' pathTo="/inbox">Reply to {{ name }}</p-auth-link-button>`;
  const { html, body, links } = renderMail(LAYOUT, text);
  const page = parseHtml(html);
  const styleOf = (selector: string) => page.querySelector(selector)?.getAttribute("style");
  expect(page.querySelectorAll(".column")).toHaveLength(2);
  expect(page.querySelector(".column p.x")?.textContent).toBe("1 < 2");
  expect(page.querySelector(".column table td")?.textContent).toBe("cell");
  expect(styleOf("body")).toContain("#eeeeee");
  // Else what names no colour is white on white in programs with a dark setting.
  expect(styleOf("body")).toContain(";color:#112233;color-scheme:light");
  expect(page.querySelector("p.x")?.parentElement?.getAttribute("style")).toContain("color:#112233");
  expect(styleOf("a")).toContain("background-color:#445566");
  // A sign-in link differs for each reader, so the page gets a tag in its place, and the 0 is its
  // position in the list of links. The tag for the name is left unfilled as well.
  expect(
    [...page.querySelectorAll("a")].map((link) => [link.getAttribute("href"), link.textContent]),
  ).toEqual([
    ["https://a.example/?b=1&c=2", "Go"],
    ["{{ personal_link_0 }}", "Reply to {{ name }}"],
  ]);
  expect(links).toEqual([{ kind: "signIn", target: "adminHost", path: "/inbox" }]);
  // The body is the campaign's own part, found unchanged within the whole page but without the
  // layout's second column.
  expect(html).toContain(body);
  expect(body).not.toContain("a.png");
});

test.each([
  ["<html><body>All my own</body></html>", "<html><body>All my own</body></html>"],
  [
    "<mjml><mj-body><mj-section><mj-column><mj-text>Alone</mj-text></mj-column></mj-section></mj-body></mjml>",
    ">Alone<",
  ],
  ["<mj-text>Never closed", ">Never closed<"],
])("%s is a mail too", (text, expected) => {
  const { html } = renderMail(LAYOUT, text);
  expect(html).toContain(expected);
  // Just the loose piece of markup is set into the layout. A complete HTML or MJML document is a
  // mail of its own and takes nothing from it.
  expect(html.includes("a.png")).toBe(text.startsWith("<mj-text>"));
});

test("tags are filled once, and what nobody knows leaves nothing behind", () => {
  const tags = (name: string) => ({ a: "{{ b }}", b: "<b>" })[name];
  // The value of "a" looks like a tag but is not filled again. "{{b}}" works without spaces, "c"
  // is unknown and leaves nothing, and "{{ d e }}" stays because a name can't hold a space.
  expect(fillTags("{{ a }}|{{b}}|{{ c }}|{{ d e }}", tags)).toBe("{{ b }}|<b>||{{ d e }}");
});

test("a community has one valid template for each message of the system", () => {
  const templates = buildSystemTemplates(COMMUNITY, LAYOUTS);
  // Both lists are sorted, so the order is free, but a missing, doubled or surplus template fails.
  expect(templates.map(({ name }) => name).toSorted()).toEqual(valuesOf(SYSTEM_CAMPAIGNS).toSorted());
  for (const template of templates) {
    const { _id, ...fields } = template;
    campaignSchema.validate(campaignSchema.clean(fields, { write: "insert" }));
    // Cleaning a clean text changes nothing, so a difference here means that a template was stored
    // with line breaks or loose ends.
    for (const { content } of [template.longFormContent, template.shortFormContent])
      expect(content).toBe(cleanString(content));
    expect(template.contentLayoutId).toBe(LAYOUTS[0]?._id);
  }
  const byName = new Map<string, (typeof templates)[number]>(
    templates.map((template) => [template.name, template]),
  );
  expect(byName.get("Private Message Notification")).toMatchObject({
    modalities: ["email", "push"],
    messageCategory: "message-notification",
    notificationData: {
      type: "encoded-route",
      route: { type: "CUSTOM_URL", customUrl: "{{ message_url }}" },
    },
  });
  expect(byName.get("Private Meeting Reminder Notification")?.shortFormContent).toEqual({
    subject:
      "{{ meeting_name }} with {{ meeting_other_members }} starts at {{ meeting_starts_at }} {{ meeting_location }}",
    content:
      "Reminder: {{ meeting_name }} with {{ meeting_other_members }} is starting at {{ meeting_starts_at }} {{ meeting_location }}",
  });
  expect(buildAutoSchedulerCompletionTemplate(COMMUNITY, LAYOUTS).name).toBe(
    "Auto Scheduler Completion Notification",
  );
  // Without a layout of that name the building stops with an error and yields no templates that
  // lack one.
  expect(() => buildSystemTemplates(COMMUNITY, [])).toThrow('no content layout "Standard Campaign"');
});

// Line breaks are dropped and not turned into spaces: in " a\n  b\t" the two spaces before "b"
// stay two, while the space in front and the tab at the end go.
test.each([
  [undefined, ""],
  ["\n\t \n", ""],
  [" a\n  b\t", "a  b"],
])("%j is kept on one line", (text, expected) => {
  expect(cleanString(text)).toBe(expected);
});
