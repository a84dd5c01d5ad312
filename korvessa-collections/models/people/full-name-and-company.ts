/**
 * Trims first name, last name and company, then joins them by spaces; the company's brackets
 * appear only with a company.
 */
type Named = Readonly<{
  firstName?: string | null | undefined;
  lastName?: string | null | undefined;
  companyName?: string | null | undefined;
}>;

/** "Ann Lee (Acme)". */
export const fullNameAndCompany = ({ firstName, lastName, companyName }: Named): string =>
  [firstName ?? "", lastName ?? "", ...(companyName ? [`(${companyName})`] : [])]
    .map((part) => part.trim())
    .join(" ");
