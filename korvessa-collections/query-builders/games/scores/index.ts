export { byProfileId } from "./by-profile-id";
export { gamesScoresBySearch as bySearch } from "./by-search";
