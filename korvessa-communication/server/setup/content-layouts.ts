import { standardLayout } from "korvessa-collections/collections/communication/helpers";
import { type EventColors, eventColors } from "korvessa-communication/server/setup/event-colors";
import { chipColors, getContrast, isLight } from "korvessa-utilities/common/color";
import { findStyledCommunity } from "korvessa-utilities/common/styles";
import { CAMPAIGN_TEMPLATE_TAGS } from "korvessa-utilities/constants/communication/campaign-template-tags";
import { encode } from "korvessa-vendor/html-entities";

/** Stands in a layout where the text of a campaign goes. */
const CONTENT_TAG = "{{ content }}";

const FONTS = "Helvetica, Arial, sans-serif";

const PAPER = "#ffffff";
const INK = "#333333";
const DESK = "#f4f4f4";
const BUTTON = "#1877e2";
const WHITE = /^#(?:fff){1,2}$/i;

/** The texts stand on white paper, however the event's pages look, and the paper lies on the pages' colour. */
function chooseColors({ primary, backgroundColor, fontColor }: EventColors) {
  const font = fontColor || INK;
  const text = isLight(font) ? INK : font;
  const desk = backgroundColor || DESK;
  return {
    text,
    desk: WHITE.test(desk) ? DESK : desk,
    footer: getContrast(desk, { darkColor: text }),
    button: chipColors(primary || BUTTON),
  };
}

/** The frame, in e-mail markup, around the long texts of a community's campaigns, in its colours. */
export function contentLayoutForCampaigns(communityId: string): Readonly<{ content: string }> {
  const fonts = findStyledCommunity(communityId)?.getGlobalStyleSetting().theme?.fonts?.regular || FONTS;
  const { text, desk, footer, button } = chooseColors(eventColors.get()(communityId));
  const content = `<mjml>
  <mj-head>
    <mj-attributes>
      <mj-all font-family="${encode(fonts)}" />
      <mj-text color="${encode(text)}" font-size="16px" line-height="1.5" />
      <mj-button background-color="${encode(button.ground)}" color="${button.text}" />
    </mj-attributes>
  </mj-head>
  <mj-body background-color="${encode(desk)}">
    <mj-section background-color="${PAPER}">
      <mj-column>${CONTENT_TAG}</mj-column>
    </mj-section>
    <mj-section>
      <mj-column>
        <mj-text align="center" font-size="12px" color="${encode(footer)}">{{ ${CAMPAIGN_TEMPLATE_TAGS.COMMUNITY_NAME} }}</mj-text>
      </mj-column>
    </mj-section>
  </mj-body>
</mjml>`;
  return { content };
}

standardLayout.provide(contentLayoutForCampaigns);
