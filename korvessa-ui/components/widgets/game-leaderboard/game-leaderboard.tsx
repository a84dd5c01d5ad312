/*
 * Ranks the visible members of the current community by points and marks the signed-in member's
 * own row. The search asks for the highest scores first. The answer is then filtered and sorted
 * again here, cut into a podium and a remainder, and each row works out its place from the whole
 * list. An empty list gets a message only once loading has ended.
 */
import { Portrait } from "korvessa-ui/components/person/portrait";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { cropImage } from "korvessa-utilities/common/images";
import { textOf } from "korvessa-utilities/common/operation";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import { NAME_NOT_SHOWN } from "korvessa-utilities/constants/people";
import { FormattedNumber } from "korvessa-vendor/react-intl";

type Player = RecordIn<"people-profiles">;

/** How many are named. */
const LIMIT = 20;
/**
 * The podium holds this many rows, whatever their places are.
 */
const ON_PODIUM = 3;

/**
 * Missing points count as 0, so filtering, sorting and placing can all compare plain numbers.
 */
const pointsOf = ({ points = 0 }: Pick<Player, "points">): number => points;

/** Who has the same number of points has the same place. */
const placeOf = (player: Player, players: readonly Player[]): number =>
  players.filter((other) => pointsOf(other) > pointsOf(player)).length + 1;

/**
 * The picture is cropped to twice the size at which it is drawn, so 72 asks for 144 by 144. The
 * font size follows the box as well: 0.4 of 72 is 28.8.
 */
const Picture = ({ player, size }: Readonly<{ player: Player; size: number }>) => (
  <span className="game-portrait" style={{ width: size, height: size, fontSize: 0.4 * size }}>
    <Portrait
      person={player}
      photoUrl={player.picture?.url && cropImage(player.picture.url, { width: 2 * size, height: 2 * size })}
    />
  </span>
);

/**
 * When the formatted name is empty, a fixed text keeps the link from being blank.
 */
const Name = ({ player }: Readonly<{ player: Player }>) => (
  <AppLink to={getUrl(TYPES.ATTENDEE_DETAILS, { personId: player.personId })}>
    {formatFullNameWithCredentials(player) || NAME_NOT_SHOWN}
  </AppLink>
);

/** The members with the most points: three on a podium, the others below. It follows the game as it goes on. */
const GameLeaderboardWidget = styleNames()(({ styleName, tagName }: WidgetViewProps<"GameLeaderboard">) => {
  // Undefined as long as no community is known; shouldRun below waits for it.
  const communityId = useCommunity()?._id;
  const { profile: own } = useCurrentUser();
  const { isLoading, dataFetched = [] } = useBySearchData({
    collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    subscriptionName: "people/profiles#bySearch",
    searchCollection: COLLECTIONS_NAMES.PEOPLE_PROFILES_SEARCH,
    // Sorting by points has to go with the limit: without it, the 20 records returned need not be
    // those with the most points.
    getDefaultTerms: () => ({
      communityId,
      isVisible: true,
      sortBy: [{ field: "points", order: SORT_ORDER.DESCENDING }],
      limit: LIMIT,
    }),
    // Keeps the search from running with terms that name no community.
    shouldRun: () => communityId !== undefined,
  });
  // Members without points are dropped after the limit was applied, so fewer than 20 may be left.
  // The slices below rely on the descending order, and toSorted returns a new array instead of
  // changing the fetched one.
  const players = dataFetched
    .filter((player) => pointsOf(player) > 0)
    .toSorted((one, other) => pointsOf(other) - pointsOf(one));
  // The cut goes by position, not by place. With points of 10, 10, 10, 10 and 7 the first three
  // stand on the podium, the fourth is listed below, still with place 1, and the last has place 5.
  // This is why placeOf gets players and not one of the slices. The crown is for place 1 on the
  // podium, so several can wear it.
  const [first, others] = [players.slice(0, ON_PODIUM), players.slice(ON_PODIUM)];
  // Compares the ids of profiles, and is used for both parts of the list so that the member's own
  // row stands out in either.
  const isMe = ({ _id }: Player): boolean => _id === textOf(own, "_id");
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <h3 {...styleName("heading")}>Leaderboard</h3>
      <div {...styleName("content")}>
        {players.length === 0 && !isLoading && (
          <EmptyState
            icon="fal fa-trophy"
            title="Nobody has points yet"
            text="Who earns the most stands here."
            className="m-transparent empty"
            styleName={styleName}
          />
        )}
        {first.length > 0 && (
          <div {...styleName("topThreeContainer")}>
            {first.map((player) => (
              <div key={player._id} {...styleName("topThreeItem", isMe(player) && "m-own")}>
                {placeOf(player, players) === 1 && <Icon name="fas fa-crown" />}
                <div>
                  <Picture player={player} size={72} />
                </div>
                <div className="ranking-container">
                  <span className="ranking">{placeOf(player, players)}</span>
                </div>
                <strong className="name">
                  <Name player={player} />
                </strong>
                <span className="points">
                  <FormattedNumber value={pointsOf(player)} /> pts
                </span>
              </div>
            ))}
          </div>
        )}
        <div {...styleName("allContainer")}>
          {others.map((player) => (
            <div key={player._id} {...styleName("item", isMe(player) && "m-own")}>
              <span className="ranking">{placeOf(player, players)}</span>
              <span className="avatar">
                <Picture player={player} size={32} />
              </span>
              <span className="name">
                <Name player={player} />
              </span>
              <span className="company">{player.companyName}</span>
              <span className="points">
                <FormattedNumber value={pointsOf(player)} /> pts
              </span>
            </div>
          ))}
        </div>
      </div>
    </WidgetFrame>
  );
});

export default GameLeaderboardWidget;
