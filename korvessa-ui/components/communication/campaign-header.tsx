/*
 * Shows the subject and the date of a sent message. The exported header is the plain view wrapped
 * in the campaign composer, which supplies the log and the run, while the view merely picks from
 * them and formats.
 */
import { campaignComposer } from "korvessa-ui/components/communication/campaign-composer";
import type { SentCampaign } from "korvessa-ui/components/communication/campaign-composer";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useFullDateFormatter } from "korvessa-ui/i18n/use-full-date-formatter";
import { getCampaignContent } from "korvessa-utilities/constants/communication/modality";

type Props = SentCampaign & Readonly<{ styleName: StyleName }>;

/** What a message is about, and when it was sent. The subject is that of the text which its page shows. */
export const CampaignHeaderView = ({ styleName, campaignRunLog, campaignRun }: Props) => {
  const format = useFullDateFormatter();
  // Without a log there is no content to derive. The subject is then undefined and the heading is
  // drawn empty.
  const { subject } = campaignRunLog ? getCampaignContent({ campaignRunLog }) : {};
  // The log's own time of completion goes before the time of the run. With neither, the line for
  // the date is left out.
  const date = campaignRunLog?.completedAtInTimeZone ?? campaignRun?.ranAtInTimeZone;
  return (
    <div {...styleName("main")} data-cy="campaign-main">
      <h1 {...styleName("title")} data-cy="campaign-title">
        {subject}
      </h1>
      {date && (
        <div {...styleName("meta")}>
          <p>
            <Icon name="fal fa-calendar meta_icon" /> {format(date)}
          </p>
        </div>
      )}
    </div>
  );
};

export const CampaignHeader = campaignComposer(CampaignHeaderView);
