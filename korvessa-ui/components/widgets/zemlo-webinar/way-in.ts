import { setting, settings } from "korvessa-platform/settings";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";

type Membership = RecordIn<"meetings-memberships"> | null | undefined;

export type WayIn = Readonly<{
  url: string;
  /** The page itself can show what lies there. */
  isFramed: boolean;
}>;

/**
 * How a member enters the live meeting; nothing as long as the video service does not know them. Its own pages refuse
 * to be shown within others, save for those of a browser client that belongs to this installation. Hosts need all that
 * the service's program can do.
 */
export function wayInFor(membership: Membership): WayIn | undefined {
  const { joinUrl, joinUrlWeb } = membership?.externalWebinar ?? {};
  const hostsUrl = membership?.getExternalWebinarUrlData().url;
  if (hostsUrl) return { url: hostsUrl, isFramed: false };
  const url = joinUrlWeb || joinUrl;
  return url
    ? { url, isFramed: Boolean(joinUrlWeb && setting("korvessaZoomClientURL", settings.public)) }
    : undefined;
}
