/*
 * Gives an event its game in two steps: the settings with rules, text and period go onto the
 * community, then a score is stored for each activity that a few people are said to have done. The
 * rules are the one source of points, and the type of the list of players lets only their keys be
 * used as activities. People are found by full name in the map that the caller passes, and through
 * it their profile in this event, so both must exist before this runs.
 */
import { EXHIBITOR, MEMBER } from "imports/startup/server/example-event/people";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, GAMES_SCORES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** What earns points here. Joining a session does not: there is no need to be asked twice. */
const RULES = {
  ADD_PROFILE_PICTURE: { points: 10, label: "Add a picture of yourself", awardFrequency: "ONCE" },
  REQUEST_PRIVATE_MEETING: { points: 15, label: "Ask somebody for a meeting", awardFrequency: "EVERYTIME" },
  ACCEPT_PRIVATE_MEETING: { points: 20, label: "Accept a meeting", awardFrequency: "EVERYTIME" },
  REQUEST_INFORMATION: { points: 5, label: "Request information at a booth", awardFrequency: "EVERYTIME" },
  ANSWER_SURVEY: { points: 10, label: "Answer a poll", awardFrequency: "EVERYTIME" },
} as const;

/**
 * This is HTML, so any text added to it needs its special characters escaped.
 */
const INSTRUCTIONS =
  "<p>Meet people, visit the booths and say what you think: all of it earns points. Whoever leads in the end gets <strong>a trip on the harbour ferry</strong> for four.</p>";

/** Who has played already. */
const PLAYED: Readonly<Record<string, readonly (keyof typeof RULES)[]>> = {
  "Amara Diallo": [
    "ADD_PROFILE_PICTURE",
    "ACCEPT_PRIVATE_MEETING",
    "ACCEPT_PRIVATE_MEETING",
    "ANSWER_SURVEY",
  ],
  "Kenji Mori": ["ADD_PROFILE_PICTURE", "REQUEST_PRIVATE_MEETING", "ACCEPT_PRIVATE_MEETING"],
  "Nora Benali": ["REQUEST_PRIVATE_MEETING", "REQUEST_PRIVATE_MEETING"],
  [`${MEMBER.firstName} ${MEMBER.lastName}`]: ["REQUEST_PRIVATE_MEETING", "REQUEST_INFORMATION"],
  [`${EXHIBITOR.firstName} ${EXHIBITOR.lastName}`]: ["ACCEPT_PRIVATE_MEETING"],
  "Luca Bianchi": ["REQUEST_PRIVATE_MEETING"],
  "Emily Clarke": ["ANSWER_SURVEY"],
  "Julia Schmidt": ["REQUEST_INFORMATION"],
};

/** Gives the event a game, in which some have begun to earn points. */
export function writeGame(communityId: string, people: ReadonlyMap<string, string>): void {
  // For an unknown community both dates are undefined, and the code goes on without stopping.
  const { startsAt, endsAt } = getCollection(COMMUNITIES).findOne(communityId) ?? {};
  // The end is moved by one minute, so an event that ends at 00:00 has a game until 23:59 of the
  // day before. Without an end date the key is left out altogether.
  const gameSettings = {
    heading: "The harbour game",
    instructions: INSTRUCTIONS,
    activityRules: RULES,
    startsAt,
    // The event ends at midnight: the game on the day before.
    ...(endsAt && { endsAt: new Date(new Date(endsAt).getTime() - 60_000) }),
  };
  // Sets the object as a whole, so settings that the event had before are replaced and not merged.
  getCollection(COMMUNITIES).update(communityId, { $set: { gameSettings } }, { noHooks: true });
  for (const [name, activities] of Object.entries(PLAYED)) {
    // Names have to match the keys of the map to the letter. One that doesn't gives undefined
    // here, and nothing checks for it before the lookup and the inserts.
    const personId = people.get(name);
    // The community is part of the search because scores belong to a profile in one event and not
    // to the person.
    const profileId = getCollection(PEOPLE_PROFILES).findOne({ personId, communityId })?._id;
    // A repeated activity gives a score of its own each time: the first player in the list gets 10
    // + 20 + 20 + 10 = 60 points from four documents. How often a rule may count isn't checked
    // here, so the list itself must name a "ONCE" activity no more than once for a person. Points
    // are copied into the score, so changing a rule later leaves stored scores as they are.
    for (const activity of activities)
      getCollection(GAMES_SCORES).insert({
        profileId,
        communityId,
        activity,
        points: RULES[activity].points,
      });
  }
}
