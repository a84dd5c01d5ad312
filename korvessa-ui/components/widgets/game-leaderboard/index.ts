export { default as GameLeaderboardWidget } from "korvessa-ui/components/widgets/game-leaderboard/game-leaderboard";
