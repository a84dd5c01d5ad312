import { GameLeaderboardWidget } from "korvessa-ui/components/widgets/game-leaderboard";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** Who leads the community's game. */
export default widget("GameLeaderboard")(GameLeaderboardWidget);
