type PrefillData = Readonly<{
  name: string;
  email: string;
  customFields: Readonly<Record<string, string | null | undefined>>;
}>;

declare global {
  /** The support widget; a page has it when the deployment's head adds its script. */
  var zE: ((area: string, operation: string, values: unknown) => void) | undefined;
}

/** What the support widget's form begins with. */
export const zendeskWidgetSetPrefillData = ({ name, email, customFields }: PrefillData): void => {
  globalThis.zE?.("webWidget", "prefill", { name: { value: name }, email: { value: email }, customFields });
};
