import { getCollection } from "korvessa-platform/collection/registry";
import { standardLayout } from "korvessa-collections/collections/communication/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_TEMPLATE_TAGS } from "korvessa-utilities/constants/communication/campaign-template-tags";
import { encode } from "korvessa-vendor/html-entities";
import { get } from "korvessa-vendor/lodash";

/** Stands in a layout where the text of a campaign goes. */
const CONTENT_TAG = "{{ content }}";

const FONTS = "Helvetica, Arial, sans-serif";

/** The frame, in e-mail markup, around the long texts of a community's campaigns, in its colours. */
export function contentLayoutForCampaigns(communityId: string): Readonly<{ content: string }> {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const style = community?.getGlobalStyleSetting();
  const themed = (name: string, usual: string): string => {
    const value: unknown = get(style, `theme.${name}`);
    return encode(typeof value === "string" && value !== "" ? value : usual);
  };
  const content = `<mjml>
  <mj-head>
    <mj-attributes>
      <mj-all font-family="${themed("fonts.regular", FONTS)}" />
      <mj-text color="${themed("colors.fontColor", "#333333")}" font-size="16px" line-height="1.5" />
      <mj-button background-color="${themed("colors.primary", "#1877e2")}" color="#ffffff" />
    </mj-attributes>
  </mj-head>
  <mj-body background-color="${themed("colors.backgroundColor", "#f4f4f4")}">
    <mj-section background-color="#ffffff">
      <mj-column>${CONTENT_TAG}</mj-column>
    </mj-section>
    <mj-section>
      <mj-column>
        <mj-text align="center" font-size="12px">{{ ${CAMPAIGN_TEMPLATE_TAGS.COMMUNITY_NAME} }}</mj-text>
      </mj-column>
    </mj-section>
  </mj-body>
</mjml>`;
  return { content };
}

standardLayout.provide(contentLayoutForCampaigns);
