import { LabeledAdvancedSelect as LabeledSelect } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import { labeledField } from "korvessa-ui/components/shared/attributes/fields/labeled";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

/** The help centre's article on links with the data of their readers. */
const ARTICLE = serviceAddress("linkTokensArticle", "");

const TokensHelp = () => (
  <>
    Links can include dynamic tokens which are useful for things like surveys.
    {ARTICLE && (
      <>
        {" Learn more in the "}
        <a href={ARTICLE} target="_blank" rel="noopener noreferrer">
          Surveys KB article
        </a>
        .
      </>
    )}
  </>
);

const Tags = labeledField(LabeledSelect);

const TAGS = {
  mode: "tags",
  className: "ant-select--wide-search",
  notFoundContent: "Enter a URL...",
  filterOption: true,
  // Else a second Enter would take back what the first has put in.
  closesOnSelect: true,
} as const;

/** Any number of addresses. */
const Links = ({ field, helpText, isAdmin = false, ...rest }: AttributeFieldProps) => (
  <Tags
    {...rest}
    field={{ ...TAGS, ...field }}
    helpText={helpText || (isAdmin && <TokensHelp />) || undefined}
  />
);

export default Links;
