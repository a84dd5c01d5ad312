import { memberOf } from "korvessa-utilities/common/operation";

/** A campaign as a notification shows it. */
export type ShortForm = Readonly<{
  /** May hold HTML entities. */
  shortFormSubject?: string | undefined;
  shortFormContent?: string | undefined;
  /** A picture as JSON, with its `url`. */
  shortFormImage?: string | undefined;
  shortFormCtaLabel?: string | undefined;
}>;

/** The picture's address. What cannot be read is no picture. */
export function imageUrlOf({ shortFormImage }: ShortForm): string | undefined {
  if (!shortFormImage) return undefined;
  try {
    const url = memberOf(JSON.parse(shortFormImage), "url");
    return typeof url === "string" && url !== "" ? url : undefined;
  } catch {
    return undefined;
  }
}
