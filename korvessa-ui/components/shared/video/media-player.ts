import { BoxcastReactPlayer } from "korvessa-ui/components/shared/video/boxcast-react-player";
import { CastrReactPlayer } from "korvessa-ui/components/shared/video/castr-react-player";
import { CommonReactPlayer } from "korvessa-ui/components/shared/video/common-react-player";
import { IbmReactPlayer } from "korvessa-ui/components/shared/video/ibm-react-player";
import { addPlayers, ReactPlayer } from "korvessa-vendor/react-player";

addPlayers([BoxcastReactPlayer, CastrReactPlayer, IbmReactPlayer, CommonReactPlayer]);

/** The media player with the players of all services that the system knows. */
export default ReactPlayer;
