/** How many posts a timeline shows. */
export const TIMELINE_TWEETS_LIMIT = 20;
