/*
 * Offers templates in a select, those of the system in a group below the others, and reports the
 * chosen one to the caller by id and name. The select keeps no choice: its value is fixed at null,
 * so the same template can be picked twice in a row.
 */
import { withCampaignTemplates } from "korvessa-ui/components/communication/campaign-templates-list/with-campaign-templates";
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { partition } from "korvessa-vendor/lodash";

type Template = Readonly<{ _id: string; name?: string | undefined; isSystem?: boolean | undefined }>;

type Props = Readonly<{
  campaignTemplates: readonly Template[];
  onCampaignTemplateSelected: (id: string, name: string | undefined) => void;
  className?: string | undefined;
  placeHolder?: string | undefined;
}>;

const toEntry = ({ _id, name }: Template) => ({ key: _id, text: name });

/** Begins a message with a template. Afterwards it is ready for the next one. */
export const CampaignTemplatesList = ({
  campaignTemplates,
  onCampaignTemplateSelected,
  className,
  placeHolder,
}: Props) => {
  const [system, own] = partition(campaignTemplates, ({ isSystem }) => isSystem);
  // The select hands back a key, so the template is looked up again for its name. A key that
  // belongs to no template does nothing.
  const select = (id: unknown): void => {
    const template = campaignTemplates.find(({ _id }) => _id === id);
    if (template) onCampaignTemplateSelected(template._id, template.name);
  };
  // The group is added when it has at least one template, so that no empty heading is shown.
  return (
    <AdvancedSelect
      className={className}
      placeholder={placeHolder}
      options={[
        ...own.map(toEntry),
        ...(system.length > 0 ? [{ key: "system", title: "System", children: system.map(toEntry) }] : []),
      ]}
      value={null}
      dropdownMatchSelectWidth={false}
      onSelect={select}
    />
  );
};

/**
 * This export fetches the templates itself; the named one takes them as a prop.
 */
export default withCampaignTemplates(CampaignTemplatesList);
