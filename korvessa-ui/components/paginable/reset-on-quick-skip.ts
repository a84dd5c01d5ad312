export type ResettingCommunity =
  | Readonly<{ sortMeetingsInTimeBlockByTrack?: boolean | null | undefined }>
  | null
  | undefined;

/**
 * Whether a list begins anew where its reader jumps to, instead of being scrolled there. Where the meetings of one time
 * are sorted by their tracks, a page that is joined to the one before would tear them apart.
 */
export const shouldResetPaginableOnQuickSkip = (community: ResettingCommunity): boolean =>
  Boolean(community?.sortMeetingsInTimeBlockByTrack);
