import { EMAIL_REGEX } from "korvessa-utilities/constants/url";

/** What somebody types as an address, with what they have left out. */
export function completeAddress(typed: string): string {
  const address = typed.trim();
  if (address === "" || /^(?:[a-z][a-z\d+.-]*:|[/#]|\{\{)/i.test(address)) return address;
  return address.match(EMAIL_REGEX)?.[0] === address ? `mailto:${address}` : `https://${address}`;
}
